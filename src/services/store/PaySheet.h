#pragma once

#include "engine/base/Function.h"
#include "engine/scene/Component.h"

#include <string>

class Image;
class Text;

/// The local store's payment, above everything: what is bought, its price, what the purse holds, and whether to pay.
class PaySheet : public Component {
public:
    struct Bill {
        std::string productId;
        std::string price;
        std::string purse;
        /// Why it can't be paid now. Empty if it can.
        std::string problem;
    };

    static void Describe(Description<PaySheet>& d);

    /// `onAnswer` is told whether to pay, once the sheet is gone. False while another sheet is open.
    static bool Open(const Bill& bill, Function<void(bool pays)> onAnswer = {});

    void Pay() { Answer(true); }
    void Cancel() { Answer(false); }

    void OnDestroy() override;

private:
    void Show(const Bill& bill);
    void Answer(bool pays);

    Ref<Text> title, price, purse, problem, closeLabel;
    Ref<Image> picture;
    Ref<SceneObject> payButton;

    Function<void(bool)> onAnswer;
};
