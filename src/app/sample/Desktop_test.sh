#!/usr/bin/env bash
# Desktop_test.sh PROGRAM FOLDER: plays the first level with real pointer and key events, on the current display, and
# leaves what the program told in FOLDER/told.txt.
set -eu
told=$2/told.txt
XDG_DATA_HOME=$2 SDL_RENDER_DRIVER=software SDL_FRAMEBUFFER_ACCELERATION=0 "$1" --unpacked --size 320 180 >"$told" 2>&1 &
game=$!
trap 'kill -KILL $game 2>/dev/null || true' EXIT

wait_for() {
    until grep -q "$1" "$told"; do
        kill -0 $game
        [ $SECONDS -lt 200 ]
        sleep 0.2
    done
}

wait_for "Logged in"
window=$(xdotool search --name Squad)
xdotool windowfocus --sync "$window"

# The way from the club room to the first level: "Levels", the level's name on the map, and "Play". Nothing tells when a
# screen is open, so the way is clicked until the fight begins.
until grep -q "Fight 1" "$told"; do
    kill -0 $game
    [ $SECONDS -lt 200 ]
    for place in "252 40" "52 84" "207 158"; do
        xdotool mousemove --window "$window" $place click 1 sleep 1
    done
done

# The first wave is beaten by hand: walk, cast, and hold the fire button with the mouse.
xdotool keydown w sleep 0.5 keyup w key 1 mousemove --window "$window" 287 149 mousedown 1
wait_for "Defeated"

# The button "Auto" leaves the rest to the game.
xdotool mouseup 1 mousemove --window "$window" 300 8 click 1
wait_for "after [0-9]* s"
kill $game
wait $game
