#pragma once

#include <string>
#include <vector>

#include "backend/cloud/Failure.h"
#include "engine/Callback.h"
#include "foundation/Mail.h"
#include "foundation/RegularData.h"

// Presents that come by mail or by a link. The cloud gives each of them once, and it is paid as soon as the cloud has
// agreed, whatever window is open by then.
namespace Presents {

// What the sender wrote, without what there isn't. Some may be drawn by chance: then anew each time.
std::vector<RegularData> RewardsOf(const std::vector<std::string>& items);
// The same whenever one asks.
const std::vector<RegularData>& RewardsOf(const std::string& mail, const std::vector<std::string>& items);
// What the cloud marks as taken.
std::string MarkOf(const Mail& mail);
// Pays what the mail brought, and removes it.
void Take(const Mail& mail, Callback<Failure> onPaid);
// From a link that holds the present's id. A window tells what it was.
void TakeByLink(const std::string& gift, Callback<Failure> onPaid);

}  // namespace Presents
