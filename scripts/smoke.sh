#!/usr/bin/env bash
# A short run of the release program on the sample game, without a screen or a sound card.
set -euo pipefail
root=$(cd "$(dirname "$0")/.." && pwd)
game=$root/build/release/game
SDL_VIDEODRIVER=offscreen SDL_AUDIODRIVER=dummy LP_NUM_THREADS=0 KESTROVA_STORE="$game/store.ini" \
    KESTROVA_SCRIPT="$root/scripts/smoke-script" timeout -k 5 60 "$root/build/release/bin/kestrova"
