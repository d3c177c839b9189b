/*
 * Checks how materials hold values and how renderers share, copy and override them. The first test
 * reads and writes values on one material. The second follows a renderer's own copy from its
 * making until the last renderer that shows it is destroyed. The third lays a block of values over
 * one slot and takes it away again.
 */
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ReadyMade.h"
#include "engine/scene/Scene.h"
#include <gtest/gtest.h>

using namespace Engine;

namespace {
TEST(Material, ValuesGoByNameOrNumber) {
    Ref<Material> material = new Material(Shader::Find("Standard"), "skin");
    ValueName number = "_Rim";
    material->SetFloat(number, 2.5f);
    material->SetColor("_color", {2, 0, 0, 1});
    EXPECT_EQ(material->GetFloat("_Rim"), 2.5f);
    // The float 2.5 set by name comes back as the integer 2 when it is asked for by number.
    EXPECT_EQ(material->GetInt(number.number), 2);
    EXPECT_EQ(material->GetColor("_Color"), Color::White); // upper and lower case differ
    EXPECT_EQ(material->GetColor("_color").r, 2);
    EXPECT_EQ(material->GetFloat("_Never"), 0);
    EXPECT_FALSE(material->GetTexture("_MainTex"));
    // Has doesn't follow from what was set: "_Rim" holds a value and still isn't there, while
    // "_Color" is there although nobody set it on this material.
    EXPECT_FALSE(material->Has("_Rim"));
    EXPECT_TRUE(material->Has("_Color"));
    EXPECT_EQ(material->Tag("RenderType"), "Opaque");
    EXPECT_FALSE(Shader::Find("No such shader"));
    EXPECT_NE(Material::Default()->Name().find("Default-Material"), std::string::npos);
}

TEST(Material, RenderersHaveCopiesOfTheirOwn) {
    Ref<Material> shared = new Material(Shader::Find("Standard"), "skin"), other = new Material;
    shared->SetKeyword("_Rain", true);
    auto girl = Scene::New("girl")->Add<MeshRenderer>(), twin = Scene::New("twin")->Add<MeshRenderer>();
    girl->SetSharedMaterials({shared, nullptr});
    auto own = girl->OwnMaterial();
    EXPECT_NE(own, shared);
    EXPECT_EQ(own->Name(), "skin");
    EXPECT_TRUE(own->HasKeyword("_Rain"));
    EXPECT_FALSE(girl->OwnMaterial(1));
    own->SetMainColor(Color::Red);
    EXPECT_EQ(shared->MainColor(), Color::White);

    // The own copy has to outlast a time in which the renderer shows something else. Once it is
    // back in its slot, asking for it must not make a second copy.
    girl->SetSharedMaterials({other}); // an effect, for a while
    girl->SetSharedMaterials({own});
    EXPECT_EQ(girl->OwnMaterial(), own);

    twin->SetSharedMaterials({own});
    EXPECT_NE(Scene::Copy(girl)->OwnMaterial(), own);
    Scene::DestroyNow(girl->Object());
    EXPECT_TRUE(own); // the twin still shows it
    Scene::DestroyNow(twin->Object());
    // The variable still exists, but its material was destroyed along with the last renderer
    // showing it, and such a Ref counts as false.
    EXPECT_FALSE(own);
    EXPECT_TRUE(shared);
}

TEST(Material, OverridesLieOverItForOneRenderer) {
    auto renderer = NewReadyMade(ReadyMade::Cube)->Get<Renderer>();
    ShaderValues block;
    block.SetFloat("_Glow", 1);
    EXPECT_FALSE(renderer->HasOverrides());
    renderer->SetOverrides(block, 0);
    renderer->ReadOverrides(block);
    EXPECT_TRUE(block.IsEmpty()); // those of one slot are apart
    // Setting a block replaces the slot's old one, so a change begins by reading what is there;
    // that keeps "_Glow" beside the new colour.
    renderer->ReadOverrides(block, 0);
    block.SetColor("_Color", Color::Red);
    renderer->SetOverrides(block, 0);
    renderer->ReadOverrides(block, 0);
    EXPECT_EQ(block.GetFloat("_Glow"), 1);
    EXPECT_EQ(Material::Default()->MainColor(), Color::White);
    renderer->SetOverrides({}, 0);
    EXPECT_FALSE(renderer->HasOverrides());
}
} // namespace
