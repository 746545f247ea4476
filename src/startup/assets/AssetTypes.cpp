/*
 * Adds the asset managers, the download popup and the component that forces a download to the list
 * of types it is handed.
 */
#include "engine/describe/Types.h"
#include "startup/assets/AssetDownloadManager.h"
#include "startup/assets/AssetDownloadPopup.h"
#include "startup/assets/AssetManager.h"
#include "startup/assets/CommonAssetManager.h"

void AddAssetTypes(Types& types) {
    types.Add<AssetDownloadManager>();
    types.Add<AssetDownloadPopup>();
    types.Add<AssetManager>();
    types.Add<CommonAssetManager>();
    types.Add<ForceDownloadButton>();
}
