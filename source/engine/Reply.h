#pragma once

#include <memory>
#include <optional>
#include <tuple>
#include <utility>

#include "engine/Callback.h"

// An answer that a routine waits for, in place of a callback of its own:
//   const Reply<bool> isNew;
//   FetchData(isNew.To(this));
//   if (co_await CameWithin(5, isNew) && *isNew) ...
// One that comes when the routine has gone on, or its owner is gone, does nothing.
template <class... Parts>
class Reply {
 public:
  // What to hand over where a Callback is asked for.
  template <class Owner>
  Callback<Parts...> To(Owner* owner) const {
    return {owner, [answer = answer](Parts... parts) { answer->emplace(std::move(parts)...); }};
  }
  // True once it has come, for `Until` and `CameWithin`.
  bool operator()() const { return answer->has_value(); }
  // What came; several parts as a tuple.
  const auto& operator*() const {
    if constexpr (sizeof...(Parts) == 1)
      return std::get<0>(**answer);
    else
      return **answer;
  }
  const auto* operator->() const { return &**this; }

 private:
  std::shared_ptr<std::optional<std::tuple<Parts...>>> answer = std::make_shared<std::optional<std::tuple<Parts...>>>();
};
