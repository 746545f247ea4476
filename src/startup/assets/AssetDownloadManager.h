#pragma once

/// Tells whether the content that comes on demand is there. So far all content comes with the game.
class AssetDownloadManager {
public:
    static bool IsAssetSystemInitialized() { return true; }
    static bool IsDownloaded() { return true; }
};
