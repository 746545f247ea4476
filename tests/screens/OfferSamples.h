#pragma once

// The popups that sell bundles and the season pass.
namespace OfferSamples {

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
