#pragma once

// The popups that sell bundles and the season pass.
namespace OfferSamples {

/// Home from the second launch on.
void StarterAtHome();
void Starter();
void League();
void Claimed();
void Pair();
void KartPair();

void Pass();
void PassInLastDays();

/// The store's payment, for what the purse can pay and for what it can't.
void AskToPay();
void AskTooMuch();
void AskForPass();

} // namespace OfferSamples
