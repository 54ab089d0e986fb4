#pragma once

enum class StarType { None, First, Second, Third };
