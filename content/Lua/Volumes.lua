-- The volumes that the player chooses on several screens, by the names of their settings.
local Kinds = Game.Audio.TAudio

local Volumes = {kinds = {SoundScale = Kinds.Music, AudioScale = Kinds.Sound, VoiceScale = Kinds.Voice}}

-- Stores a volume from 0 to 1, and lets it be heard at once.
function Volumes.Set(setting, volume)
    Game.GameSetting.Instance[setting] = volume
    Game.Audio.SetVolume(Volumes.kinds[setting], 1)
end

return Volumes
