#pragma once

// Where each character of a text stands.
class TextLayout {};
