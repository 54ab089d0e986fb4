#pragma once

// Where a timed event stands: the weekend, the level of the day, the moves collector.
enum class EventStatus { NotReady, Countdown, OnProgress, Expired };
