/*
 * Gathers the requests in vibrationTime and passes the result to the device once in the late
 * frame, setting it back to zero so that the next frame doesn't vibrate again.
 */
#include "board/Vibration.h"

#include <algorithm>
#include <utility>

#include "engine/Classes.h"
#include "engine/Device.h"

template struct Registered<Vibration>;

void Vibration::Vibrate(std::int64_t milliseconds) { vibrationTime = std::max(vibrationTime, milliseconds); }

void Vibration::OnLateFrame() {
  if (vibrationTime > 0) Device::Vibrate(std::exchange(vibrationTime, 0));
}
