#!/usr/bin/env bash
# Kills the program while it saves, at another moment each time. The next run loads that game before it saves and is
# killed in its turn: the old save or the new one must always be there.
#
#     scripts/kill-while-saving.sh [build folder] [times]
set -euo pipefail
build=$(cd "${1:-build/release}" && pwd)
times=${2:-100}
home=$(mktemp -d)
trap 'rm -rf "$home"' EXIT
cd "$home"
export SDL_VIDEODRIVER=offscreen SDL_AUDIODRIVER=dummy LP_NUM_THREADS=0
export KESTROVA_STORE=$home/store.ini KESTROVA_SCRIPT=$home/script
export ASAN_OPTIONS=detect_leaks=0
sed "s|^Install=.*|Install=$home/|" "$build/game/store.ini" >store.ini
cp "$build/bin/kestrova" .  # its log lies beside it

agree=$'+30 press Left\n+3 press Enter\n'
new_game=$'until title\n+40 click 600 348\nuntil story\n'
load=$'until title\n+40 click 600 414\n+40 press Enter\n+30 press Enter\nuntil story\n'
save=SaveData/Sarvel001.bin

printf '%s' "$new_game"$'+300 press F2\n+40 press Enter\n+60 quit\n' >script  # once the page stands
./kestrova >/dev/null 2>&1
[ -e $save ]

hits=0
printf '%s' "$load"$'+300 press F2\n+40 press Enter\n'"$agree"$'+0 say saving\n+60 quit\n' >script
for ((run = 1; run <= times; ++run)); do
    rm -f $save.new  # what the last kill has left
    coproc game { exec ./kestrova 2>&1; }
    program=$game_PID
    output=
    while read -r line <&"${game[0]}" && [ "$line" != saving ]; do output+=$line$'\n'; done
    if [ "${line:-}" != saving ] || [ ! -e $save ]; then
        printf '%s' "$output"
        echo "run $run: the save is lost"
        exit 1
    fi
    while kill -0 "$program" 2>/dev/null && [ ! -e $save.new ]; do :; done
    ((RANDOM % 2)) || sleep "0.00$((RANDOM % 10))"  # the file is written in a few ms
    kill -9 "$program" 2>/dev/null || true
    wait "$program" 2>/dev/null || true
    [ ! -e $save.new ] || hits=$((hits + 1))
done
printf '%s' "$load"$'+1 quit\n' >script
./kestrova >output 2>&1 || { cat output; exit 1; }
echo "$times times killed, $hits of them in the middle of the file, and the save was there each time"
