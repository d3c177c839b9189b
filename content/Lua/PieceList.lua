-- The lists of furniture in the store, from which a person draws a piece into the room.
local PieceList = {}

-- Fills a list with copies of its child "Piece". A piece has a `kind`, by which its entry is named, a `text` and an
-- `icon`; `Prepare` gets each entry and its piece.
function PieceList.Fill(list, pieces, Prepare)
    for _, entry in pairs(list:Children()) do
        if entry.name ~= 'Piece' then Engine.Scene.DestroyNow(entry) end
    end
    for _, piece in ipairs(pieces) do
        local entry = Game.Utils.Clone(list:Child('Piece'), list, true)
        entry.name = 'Piece' .. piece.kind
        entry:Child('Text'):Get('Engine.UiText').text = piece.text
        entry:Child('Icon'):Get('Engine.Image').sprite = Game.LuaUtils.LoadSprite(piece.icon)
        Prepare(entry, piece)
    end
end

return PieceList
