# Starts @NAME@, which lies packed behind this script in the same file. A version unpacks itself at its
# first start; what older ones unpacked goes as soon as nobody runs them.

# A version that replaces another is asked to `--unpack` itself first, which must not open windows.
mode=$1
file=$(readlink -f "$(command -v "$0")")
programs="${XDG_DATA_HOME:-$HOME/.local/share}/@NAME@/programs"
program="$programs/@ID@"

show_message() (
@MESSAGE_SCRIPT@
)

fail() {
  text="It could not unpack itself into $programs, as it does at its first start.

$(echo "$1" | head -n 3)"
  echo "Unable to start @NAME@: $text" >&2
  [ "$mode" = --unpack ] || show_message "Unable to start @NAME@" "$text"
  exit 1
}

is_unpacked() { [ -x "$program/node" ]; }

# Complete or not there, whenever it is killed and however many do it at once.
unpack() {
  new=$(mktemp -d "$programs/new.XXXXXX") || return
  tail -c +8193 "$file" | tar -xz -C "$new" && "$new/node" --version > /dev/null &&
    sync -f "$new" && mv -T "$new" "$program"
  rm -rf "$new"
  is_unpacked
}

# Every start holds this lock together with the others, until the program ends. Who gets it alone may
# remove what the others could need.
error=$(mkdir -p "$programs" 2>&1 && touch "$programs/lock" 2>&1) || fail "$error"
exec 9< "$programs/lock"
tidy() {
  for folder in "$programs"/*/; do
    { [ "$folder" = "$program/" ] && is_unpacked; } || [ ! -d "$folder" ] && continue
    # Long enough for a version that has just replaced itself.
    flock -w 1 9 || break
    mv -T "$folder" "${folder%/}.old" && rm -rf "${folder%/}.old"
  done 2> /dev/null
  flock -s 9
}

tidy
until is_unpacked; do
  error=$(unpack 2>&1) || fail "$error"
  tidy
done
[ "$mode" = --unpack ] && exit

export SIEVELAB_PACKAGE="$file"
exec "$program/node" "$program/apps/desktop/dist/main.js" "$@"
