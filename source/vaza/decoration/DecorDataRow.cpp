#include "vaza/decoration/DecorDataRow.h"

#include "engine/Fields.h"

void DecorDataRow::Describe(Fields& f) {
  f("_CategoryIdx", CategoryIdx)("_VariantIdx", VariantIdx)("_Category", Category)("_Class", Class);
  f("_UnlockStar", UnlockStar)("_Price", Price)("_Requirements", Requirements)("_RoomIdx", RoomIdx);
  f("_Position", Position)("_DifferentSprite", DifferentSprite)("_SortingOrder", SortingOrder);
  f("_IconPosition", IconPosition)("_LinePosition", LinePosition)("_IconDirection", IconDirection);
  f("_ShadowPosition", ShadowPosition)("_ShopPanelPosition", ShopPanelPosition)("_ScaleAnimation", ScaleAnimation);
}
