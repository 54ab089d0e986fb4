#pragma once

#include "board/levels/LevelExtensionInfo.h"
#include "foundation/kit/ILiveContent.h"

// Base of what changes the rules of a whole board.
class ILevelExtension : public ILiveContent {
 public:
  virtual void Setup(LevelExtensionInfo& newInfo) = 0;
  virtual void Serialize(XmlElement element) const { info.Serialize(element); }
  virtual void Deserialize(XmlElement element, LevelExtensionInfo& target) { target.Deserialize(element); }

  LevelExtensionInfo info;
};
