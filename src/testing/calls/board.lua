-- The airship beside a guard.
Board, Box = Game.GridMapMgr, Game.MessageBox

return {
    screen = 'board',
    {'tour.Tap("Road/Cell23") tour.Wait(0.5) tour.Tap("UI_Board/Bar/Go")'},
    {'Box.IsDialogShow()', 'true', within = 10, why = 'a guard is in the way'},
    {'tour.Key("Escape") tour.Wait(0.5) return Box.IsDialogShow()', 'false'},
    {'Board.BeginMove2Target(0, nil), Box.IsDialogShow()', 'true true', why = 'the guard is still there'},
}
