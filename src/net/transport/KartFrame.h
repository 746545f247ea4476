#pragma once

#include <string_view>

/// Ends every relay that carries a kart's state, so that the transport knows which ones a newer one makes worthless.
inline constexpr std::string_view kartFrameMarker = "ITEM_";
