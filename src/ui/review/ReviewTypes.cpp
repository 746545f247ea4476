/*
 * Registers the rating popup and its controller with the given types.
 */
#include "engine/describe/Types.h"
#include "ui/review/RatePopup.h"
#include "ui/review/ReviewController.h"

void AddReviewTypes(Types& types) {
    types.Add<RatePopup>();
    types.Add<ReviewController>();
}
