/*
 * Registers the profile's components with the engine, and gives the name controller a late place
 * in the frame, since it depends on what others have moved before.
 */
#include "engine/describe/Types.h"
#include "social/profile/NameColorer.h"
#include "social/profile/PlayerNameController.h"
#include "social/profile/ProfileItem.h"
#include "social/profile/ProfileMenuController.h"

void AddProfileTypes(Types& types) {
    types.Add<NameColorer>();
    // After the karts and the camera have moved.
    types.Add<PlayerNameController>().Order(Pass::Late, 200);
    types.Add<PlayerStatHelper>();
    types.Add<ProfileItem>();
    types.Add<ProfileMenuButton>();
    types.Add<ProfileMenuController>();
}
