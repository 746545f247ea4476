#pragma once

/// What a player is thought to be ready to spend. Stored and sent as its number.
enum class PurchaserSegment { Segment5, Segment10, Segment20, Segment30, Segment50, Segment80 };
