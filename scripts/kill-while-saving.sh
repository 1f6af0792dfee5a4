#!/usr/bin/env bash
# Kills the program while it saves, at another moment each time, and has it load the game afterwards: the old save or the
# new one must always be there.
#
#     scripts/kill-while-saving.sh [build folder] [times]
set -euo pipefail
build=$(cd "${1:-build/release}" && pwd)
times=${2:-100}
home=$(mktemp -d)
trap 'rm -rf "$home"' EXIT
cd "$home"
export SDL_VIDEODRIVER=offscreen SDL_AUDIODRIVER=dummy KESTROVA_STORE=$home/store.ini KESTROVA_SCRIPT=$home/script
sed "s|^Install=.*|Install=$home/|" "$build/game/store.ini" >store.ini
cp "$build/bin/kestrova" .  # its log lies beside it

to_story=$'60 click 400 300\nuntil title\n+40 click 600 410\nuntil story\n+200 press F2\n+40 press Enter\n'
agree=$'+30 press Left\n+3 press Enter\n'
load=$'60 click 400 300\nuntil title\n+40 click 600 475\n+60 press Enter\n'$agree$'until story\n+10 quit\n'
save=SaveData/Sarvel001.bin

printf '%s+60 quit\n' "$to_story" >script
./kestrova >/dev/null 2>&1
hits=0
for ((run = 1; run <= times; ++run)); do
    printf '%s%s+60 press Enter\n%s+60 quit\n' "$to_story" "$agree" "$agree" >script
    ./kestrova >/dev/null 2>&1 &
    program=$!
    while kill -0 $program 2>/dev/null && [ ! -e $save.new ]; do :; done
    sleep "0.00$((RANDOM % 10))"
    kill -9 $program 2>/dev/null || true
    wait $program 2>/dev/null || true
    [ ! -e $save.new ] || hits=$((hits + 1))
    printf '%s' "$load" >script
    if ! ./kestrova >output 2>&1; then
        cat output
        echo "run $run: the save is lost"
        exit 1
    fi
done
echo "$times times killed, $hits of them in the middle of the file, and the save was there each time"
