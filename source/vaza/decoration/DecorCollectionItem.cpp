/*
 * Passes a tap on an icon to the home screen's shop manager, with the category that
 * DecorCollection::Init wrote into the item.
 */
#include "vaza/decoration/DecorCollectionItem.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "vaza/decoration/DecorShopManager.h"
#include "vaza/home/DecorSceneController.h"

template struct Registered<DecorCollectionItem>;

void DecorCollectionItem::Describe(Fields& f) {
  f.Operation<&DecorCollectionItem::OnButtonClicked>("OnButtonClicked", this);
}

void DecorCollectionItem::OnButtonClicked() {
  DecorSceneController::Find()->decorShopManager->OnDecorShopItemClick(category);
}
