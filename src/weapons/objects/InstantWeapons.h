#pragma once

#include "weapons/core/BaseSpawnable.h"

// Weapons that do all their work in the moment of their use.

/// The shock coil: it hits every kart around its owner, and clears twice as far of rockets and traps.
class HornController : public BaseSpawnable {
public:
    static void Describe(Description<HornController>& d);

    float hornRadius = 10;

protected:
    bool IsTrackedByOwner() const override { return false; }
    void OnSpawn() override;
};

/// Hits every other kart of the race, wherever it is.
class EMPController : public BaseSpawnable {
protected:
    bool IsTrackedByOwner() const override { return false; }
    void OnSpawn() override;
};

/// Charges its owner's battery.
class CoinReceiveController : public BaseSpawnable {
public:
    static void Describe(Description<CoinReceiveController>& d);

    float receiveAmount = 1.5f;

protected:
    bool IsTrackedByOwner() const override { return false; }
    void OnSpawn() override;
};

/// Boosts its owner's kart, on every device.
class BoostWeaponController : public BaseSpawnable {
public:
    static void Describe(Description<BoostWeaponController>& d);

    /// In seconds.
    float boostLength = 1.3f;

protected:
    void OnSpawn() override;
};
