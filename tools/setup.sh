# shellcheck shell=bash
# What ./play, ./check and the tools share: messages, missing packages, builds, the local world.
# To be sourced; the caller has set -euo pipefail. Every failure ends in one line that says what to do.

root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd -P)
cd "$root" || exit

say() { printf '\033[1m%s\033[0m\n' "$*"; }
die() {
    printf '%s\n' "$*" >&2
    exit 1
}

# install_packages LIST…: the Debian packages of these lists that are missing.
install_packages() {
    local wanted missing
    wanted=$(cat "$@" | grep -v '^#')
    # shellcheck disable=SC2086  # one word a package
    missing=$(comm -23 <(sort -u <<<"$wanted") \
        <(dpkg-query -W -f='${db:Status-Status} ${Package}\n' $wanted 2>/dev/null | sed -n 's/^installed //p' | sort -u))
    [ -z "$missing" ] && return
    missing=$(tr '\n' ' ' <<<"$missing")
    command -v apt-get >/dev/null || die "These packages are missing, and there is no apt-get to install them: $missing"

    say "Installing what is missing: $missing"
    local install="apt-get update -q && DEBIAN_FRONTEND=noninteractive apt-get install -q -y --no-install-recommends $missing"
    local log
    log=$(mktemp)
    as_administrator "$install" >"$log" 2>&1 || {
        tail -n 20 "$log" >&2
        die "Installing failed. Try it by hand, as root: apt-get update && apt-get install $missing"
    }
    rm "$log"
}

# Asks for a password only where one is needed.
as_administrator() {
    if [ "$(id -u)" = 0 ]; then
        sh -c "$1"
    elif command -v sudo >/dev/null && { sudo -n true 2>/dev/null || id -nG | grep -qwE 'sudo|wheel'; }; then
        sudo sh -c "$1"
    else
        echo "The administrator's (root's) password, please." >/dev/tty
        su -c "$1"
    fi
}

# configure PRESET: once, and anew in a folder that was moved or copied; other changes are noticed by the build itself.
configure() {
    [ -f "build/$1/build.ninja" ] && grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$root" "build/$1/CMakeCache.txt" && return
    mkdir -p build
    cmake --fresh --preset "$1" >"build/$1.log" 2>&1 || {
        tail -n 20 "build/$1.log" >&2
        die "CMake can't set up the build \"$1\": see above."
    }
}

# build PRESET TARGET…: what changed.
build() {
    local preset=$1 turn
    shift
    mkdir -p build
    exec {turn}>"build/$preset.turn"  # two at once would delete each other's files
    flock -n "$turn" || { say "This is being built already: waiting for that"; flock "$turn"; }
    configure "$preset"
    cmake --build --preset "$preset" --target "$@" || die "The build \"$preset\" failed: see above."
    exec {turn}>&-
}

# build_page PRESET: the browser build, with the page around it and the game's files as packed by this native build.
# Where that has the extras, so has the page.
build_page() {
    local page=build/web/page baked=build/$1/baked picture extras=OFF
    local fonts=$baked/ports/synchronization-v1/cyber-ui-v1/fonts
    build "$1" pack baked_data
    grep -q 'BRACKENFOLD_EXTRAS:.*=ON' "build/$1/CMakeCache.txt" && extras=ON
    configure web
    cmake -DBRACKENFOLD_EXTRAS=$extras build/web >/dev/null
    build web all
    "build/$1/web/pack" "$page" "$baked" data
    if [ $extras = ON ]; then
        build "$1" models_data
        "build/$1/web/pack" "$page/samples/models.pack" "build/$1/extras/models/data"
        brotli -9 -w 24 -fk "$page"/samples/*.{html,js,wasm,pack}
    fi
    cp "$baked/page/look.css" "$baked/page/documents.json" "$page/"
    cp "$fonts/PixelifySans.ttf" "$page/title.ttf"
    cp "$fonts/BrackenfoldPixelReadable-v2.ttf" "$page/text.ttf"
    mkdir -p "$page/gallery"
    for picture in "$baked"/ports/login-art-regeneration-v2/*-v1.png.bin; do
        cp "$picture" "$page/gallery/$(basename "$picture" -v1.png.bin).png"
    done
    for picture in "$baked"/ports/login-art-regeneration-v2/*-loops-v1.json; do
        cp "$picture" "$page/gallery/$(basename "$picture" -v1.json).json"
    done
    printf '{"game.wasm": %d, "game.pack": %d}\n' \
        "$(stat -c %s "$page/game.wasm")" "$(stat -c %s "$page/game.pack")" >"$page/sizes.json"
    brotli -9 -w 24 -fk "$page"/*.{html,css,js,ttf,wasm,pack}
}

# start_world BUILD STATE OPTION…: the services the game talks to. Sets world_url; ends with the script.
start_world() {
    local folder=$1 state=$2 line
    shift 2
    mkdir -p "$state"
    exec {world_output}< <(exec "$folder/local_world/brackenfold_world" --state "$state" --data "$folder/baked" \
        --data data "$@" 2>&1)
    world=$!
    trap '! kill "$world" 2>/dev/null || tail --pid="$world" -s 0.1 -f /dev/null' EXIT  # until all is saved
    world_url=
    while [ -z "$world_url" ] && read -r -t 60 -u "$world_output" line; do
        case $line in
            *"is ready: "*) world_url=${line##*is ready: } ;;
            *) printf '%s\n' "$line" >&2 ;;
        esac
    done
    [ -n "$world_url" ] || die "The local world didn't start: see above."
    # Sign-in codes come by this way. Also when the terminal has gone somebody has to take them, or the world waits.
    { cat || cat >/dev/null; } <&"$world_output" 2>/dev/null &
}
