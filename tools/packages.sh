# Sourced by ./play, ./test and .ci/run: the system packages that the client needs, and their installation.
# need_packages NAME... installs what is missing, as root or through sudo; else it prints the one line to run and fails.

packages_to_run="libegl1 libgl1 libgl1-mesa-dri libfontconfig1 libasound2 libssl3 fonts-wqy-microhei
  libluajit-5.1-2 lua-lpeg lua-cjson lua-socket"
packages_for_windows="libx11-6 libxext6 libxcursor1 libxi6 libxfixes3 libxrandr2 libxss1 libxkbcommon0"

need_packages() {
  command -v dpkg-query > /dev/null || return 0   # not a Debian system: the package names mean nothing there
  local installed missing="" name
  installed=" $(dpkg-query -W -f='${db:Status-Abbrev} ${Package} ${Provides}\n' | sed -n 's/^ii *//p' | tr ',\n' '  ') "
  for name in "$@"; do
    [[ $installed == *" $name "* ]] || missing+=" $name"
  done
  [ -n "$missing" ] || return 0

  local install="apt-get install -y --no-install-recommends$missing" as=""
  if [ "$(id -u)" != 0 ]; then
    as="sudo"
    [ -t 0 ] || as="sudo -n"   # nobody there to type a password
    command -v sudo > /dev/null || as=""
  fi
  if [ "$(id -u)" = 0 ] || [ -n "$as" ]; then
    echo "Installing$missing"
    $as apt-get update -q < /dev/null > /dev/null || true
    $as env DEBIAN_FRONTEND=noninteractive $install < /dev/null > /dev/null && return 0
  fi
  echo "Packages are missing. Run this once, as root:" >&2
  echo "  apt-get update && $install" >&2
  return 1
}

need_dotnet() {
  command -v dotnet > /dev/null && return 0
  echo "The .NET 10 SDK is missing: https://dotnet.microsoft.com/download" >&2
  return 1
}

# nothing here needs ICU, and without this setting the SDK does not start where that is missing
export DOTNET_SYSTEM_GLOBALIZATION_INVARIANT=1
export DOTNET_CLI_TELEMETRY_OPTOUT=1 DOTNET_NOLOGO=1 MSBUILDDISABLENODEREUSE=1

# build_solution ROOT CONFIGURATION: the first build takes a while, so it names each project that is done
build_solution() {
  local log code first=
  [ -d "$1/artifacts/bin/Game/${2,,}" ] || first=1
  echo "Building${first:+ for the first time: fetching libraries, then compiling. This takes a minute or two.}"
  log=$(mktemp)
  dotnet build "$1/GameClient.slnx" -c "$2" -v m -nologo -tl:off < /dev/null 2>&1 | tee "$log" |
    if [ -n "$first" ]; then sed -unE 's/^ *([A-Za-z.]+) -> .*\.dll$/  built \1/p'; else cat > /dev/null; fi
  code=${PIPESTATUS[0]}
  if [ "$code" != 0 ]; then
    if grep -q error "$log"; then grep error "$log" | sort -u | head -40; else tail -20 "$log"; fi
    echo "The build failed."
  fi
  rm "$log"
  return "$code"
}
