-- The camera over the map of levels, and the effects on its places.
Scene, Color = Engine.Scene, Engine.Color

return {
    screen = 'map',
    {'Flight = Game.ChooseLevelCamera.ins Flight:InitChildParticle("Particle/Hit.prefab", 1, Color(1, 0, 0, 1)) Flight:InitChildParticle("Particle/Hit.prefab", 1, Color(1, 0, 0, 1)) root = Scene.Find("Level1/EffectRoot") return root:ChildCount(), root:Child(0):IsActive()', '1 true'},
    {'Flight:InitChildParticle(1) return root:Child(0):IsActive()', 'false'},
    {'Flight:InitChildParticle(99)', '', logs = 'The level map has no slot 99'},
    {'Flight:InitAnimations(root) Flight:SetFOV(50) return Scene.Find("MainCamera"):Get("Engine.Camera").fieldOfView', '50'},
}
