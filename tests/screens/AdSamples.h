#pragma once

// What has to do with advertisements.
namespace AdSamples {

void PlayAd();
/// Offers gems, and an advertisement that is ready.
void PressUnlockingSlot();
/// The row of a small chest, with one more for an advertisement.
void ShowVideoGift();

} // namespace AdSamples
