/*
 * Adds the sign-in button and the community manager to the given types.
 */
#include "engine/describe/Types.h"
#include "social/community/SocialLoginButton.h"
#include "social/community/SocialManager.h"

void AddCommunityTypes(Types& types) {
    types.Add<SocialLoginButton>();
    types.Add<SocialManager>();
}
