#pragma once

/// What one of the home screen's chest slots shows. A `FILLING` one is empty, and counts the stars towards a chest.
enum class ChestSlotState { EMPTY, FILLING, START_UNLOCK, UNLOCKING, QUEUED, READY };
