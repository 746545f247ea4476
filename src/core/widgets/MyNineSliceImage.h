#pragma once

#include "engine/interface/SpriteGraphic.h"

/// A sprite whose nine-slice borders can be scaled, by hand or along with the image's size.
class MyNineSliceImage : public SpriteGraphic {
public:
    enum class Type { Simple, Sliced };

    // Whoever changes these while it is shown calls `MarkChanged`.
    bool zeroPadding = false;
    bool automaticBorderScale = false;
    float borderScale = 1;

    /// In content the type is "kind", as for `Image`.
    static void Describe(Description<MyNineSliceImage>& d);

    Type GetType() const { return type; }
    void SetType(Type newType);
    bool FillCenter() const { return fillCenter; }
    void SetFillCenter(bool fill);

    void Build(MeshBuilder& mesh) override;

protected:
    bool IsSliced() const override { return type == Type::Sliced && HasBorder(); }

private:
    Vec4 AutomaticBorder(Vec2 size) const;

    Type type = Type::Simple;
    bool fillCenter = true;
};
