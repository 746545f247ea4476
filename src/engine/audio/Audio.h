#pragma once

#include <string>
#include <vector>

/// The sound device. Without one, sounds still take their time and end, but nothing is decoded or mixed.
/// The ear is the main camera.
namespace Audio {

inline constexpr int listeningRate = 48'000;

/// Opens the sound card; a machine without one only gets a warning.
void Open();
/// In place of a sound card: the mix is made frame by frame and kept for `TakeHeard`.
void Listen();
void Close();
/// Nothing is heard any more, though all goes on.
void Mute();
bool HasDevice();
bool IsListening();

/// Moves all sounds on by the frame's real time.
void Update();
/// Left and right in turns, since the last call.
std::vector<float> TakeHeard();
/// As a WAV file with samples in floating point, which shows by how much a mix is too loud. False, with a line in the
/// log, if it can't be written.
bool SaveHeard(const std::string& path);

} // namespace Audio
