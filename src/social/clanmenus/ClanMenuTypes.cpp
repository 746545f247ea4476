#include "engine/describe/Types.h"
#include "social/clanmenus/ClanBrowserController.h"
#include "social/clanmenus/ClanForms.h"
#include "social/clanmenus/ClanInvites.h"
#include "social/clanmenus/ClanMenuController.h"
#include "social/clanmenus/ClanProfileMenuController.h"
#include "social/clanmenus/LeaveClanPopupHelper.h"
#include "social/clanmenus/TeamQuestItemHelper.h"

void AddClanMenuTypes(Types& types) {
    types.Add<ClanBrowserController>();
    types.Add<ClanBrowserItemHelper>();
    types.Add<ClanCreateMenuController>();
    types.Add<ClanInviteItem>();
    types.Add<ClanInvitesPopup>();
    types.Add<ClanInvitesUIIndicatorHelper>();
    types.Add<ClanMemberItemHelper>();
    types.Add<ClanMenuController>();
    types.Add<ClanProfileMenuController>();
    types.Add<ClanSettingsForm>();
    types.Add<CreateClanPopup>();
    types.Add<EditClanPopup>();
    types.Add<LeaveClanPopupHelper>();
    types.Add<TeamQuestItemHelper>();
    types.Add<TeamSearchContent>();
}
