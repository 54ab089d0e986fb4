#pragma once

// Rays that turn for ever and stars that twinkle would keep the device at work while nobody looks. They rest once
// nothing has happened for a while, each in the pose in which a round ends, and go on with the next touch or change.
namespace Ambience {

void Wake();  // for a touch, or something new that moves for ever
bool MayRest();

}  // namespace Ambience
