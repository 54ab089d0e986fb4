#pragma once

#include "engine/Callback.h"
#include "engine/Log.h"

// Ads that play beside the running game. The service is switched off: it never has one.
namespace AudioAdFunctions {

inline bool IsAdReady() { return false; }
inline bool IsPlaying() { return false; }
inline void BindRewardedEvent(Callback<>) {}
inline void UnbindRewardedEvent(Callback<>) {}
inline void RequestAndPlayAudioAd() { Log::Info("[AudioAdFunctions] There are no audio ads"); }

}  // namespace AudioAdFunctions
