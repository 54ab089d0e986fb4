#pragma once

// What goal counters of other screens show: what the level asks for, that it is done, or how the
// running level stands.
enum class PreviewType { Target, Complete, Current };
