/**
 * Shows a title, `$1`, and a text, `$2`, with what a desktop has: a script for `sh`, since it must also
 * work before there is anything else. It ends when the user has read them, if that can be known.
 */
export const MESSAGE_SCRIPT = `
has() { command -v "$1" > /dev/null; }
# Else zenity refuses letters beyond ASCII where no language is set up.
export CHARSET=UTF-8
has zenity && exec zenity --error --no-markup --width=480 --title="$1" --text="$2"
has kdialog && exec kdialog --title "$1" --error "$2"
[ "$DISPLAY" ] && has xmessage && exec xmessage -center -title "$1" "$2"
file="$(mktemp -d "\${XDG_RUNTIME_DIR:-/tmp}/message.XXXXXX")/message.txt"
printf '%s\\n\\n%s\\n' "$1" "$2" > "$file" && exec xdg-open "$file"
`;
