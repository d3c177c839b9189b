-- What scripts call in the sky of pledges: its camera, lines, pictures and stages.
Scene = Engine.Scene

return {
    screen = 'pledge',

    -- the sky
    {'sky = Scene.Find("Eye"):Get("Game.PromiseCamera") return sky.bInit', 'false', within = 20},
    {'girl = sky:GetGirlByID(1).girlObj sky:Look2Girl(1)'},
    {'sky:IsTargetInScreenCenter(girl)', 'true', within = 10},
    {'sky:SetChangeXY(5, 0) sky:TranslateBigIcon() sky:TranslateSmallIcon() sky:PlayTranstionEffect()'},
    {'Game.PromiseMusic.ins:PlayBackGroundMusic(1, 1) return Game.PromiseMusic.ins.bg', '1'},

    -- its lines and pictures
    {'line = part("PromiseLine") line:SetLinePuse() line:SetLineReset() line:SetLinePlay() return line.isPlay, line.lineProgress', 'true 0'},
    {'icon = part("PromiseIcon") icon.playTime = 0.1 icon:StartTranslateBig() return icon.state', '2'},
    {'icon.state', '0', within = 1},
    {'icon:StartTranslateSmall()'},
    {'icon.state', '1', within = 1},

    -- the tasks of a stage
    {'card = part("Game.PromiseCard") return card:GetStarIDByObj(card.object)', '-1'},
    {'dots = part("Game.PromiseDot") dots:ClickOneDot(1) return dots:GetDotIDByObj(dots.object)', '-1'},
    {'stages = part("PromiseTranslateControl") stages:ClickPlaySpecialStage() return stages.isPlaying', 'false', why = 'it has none'},
    {'stages:StartPlayOneStagePlot(0, noting("told")) return notes()', '', logs = '播放回顾剧情'},
}
