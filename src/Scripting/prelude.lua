-- The prelude runs once, before any script. It gets raw host functions, returns the helpers that the host calls back.
local ERR, resolve, ffi, box, readmodule, report = ...     -- ERR: the mark that a host function returns instead of raising
local error, setmetatable, rawget, rawset, type, tostring, tonumber, select, unpack, pairs, pcall, xpcall, traceback =
      error, setmetatable, rawget, rawset, type, tostring, tonumber, select, unpack, pairs, pcall, xpcall, debug.traceback
local H = {}

-- 1. Host functions never raise: they return ERR and the text. These wrappers raise, in script frames only.
local VOID, ONE, MANY, PROPERTY, CONSTANT = 0, 1, 2, 3, 4
local function many(r, ...) if r == ERR then error((...), 0) end return r, ... end
local wrap = {
  [VOID] = function(f) return function(...) local r, e = f(...) if r == ERR then error(e, 0) end end end,
  [ONE] = function(f) return function(...) local r, e = f(...) if r == ERR then error(e, 0) end return r end end,
  [MANY] = function(f) return function(...) return many(f(...)) end end,
}
H.wrap = function(f, kind) return wrap[kind](f) end
resolve = wrap[MANY](resolve)

-- 2. Classes. Members are bound at first use; afterwards they cost a table look-up.
-- Methods are tried first, then properties, then the indexer.
local function members(class, name, static)
  local M, G, S = {}, {}, {}                    -- methods and constants, getters, setters
  local function bind(k)
    local kind, f, g = resolve(class, k, static)
    if kind == nil then return end
    if kind == PROPERTY then G[k], S[k] = f, g
    elseif kind == CONSTANT then
      local v = wrap[ONE](f)()
      if v then M[k] = v else G[k], S[k] = function() return v end, false end
    else M[k] = wrap[kind](f) end
    if static and M[k] then rawset(static, k, M[k]) end
    return true
  end
  local function item(k) return M[k] or (bind(k) and M[k]) end
  local function index(o, k)
    local m = M[k]
    if m then return m end
    local g = G[k]
    if g then local r, e = g(o) if r == ERR then error(e, 0) end return r end
    if type(k) == "string" and g == nil and bind(k) then return index(o, k) end
    local get = item("get_Item")
    if get then return get(o, k) end
    error(name .. ((g == nil and " has no member '") or " cannot tell '") .. tostring(k) .. "'", 2)
  end
  local function newindex(o, k, v)
    local s = S[k]
    if s then local r, e = s(o, v) if r == ERR then error(e, 0) end return end
    if type(k) == "string" and s == nil and not M[k] and bind(k) then return newindex(o, k, v) end
    local set = s == nil and not M[k] and item("set_Item")
    if set then return set(o, k, v) end
    error(name .. ((s == nil and not M[k] and " has no member '") or " cannot change '") .. tostring(k) .. "'", 2)
  end
  return index, newindex
end
H.class = function(class, name, gc, str)
  local index, newindex = members(class, name, false)
  return { __index = index, __newindex = newindex, __gc = gc, __metatable = false, __tostring = wrap[ONE](str),
           __call = function(o, ...) return index(o, "Invoke")(o, ...) end, __len = function(o) return index(o, "Count") end }
end
local function place(path, t)                   -- "kq.res.AssetLoader2" -> nested global tables; a class may hold others
  local at = _G
  for p in path:gmatch("([^.]+)%.") do
    if not rawget(at, p) then rawset(at, p, {}) end
    at = rawget(at, p)
  end
  local last = path:match("[^.]+$")
  t = rawget(at, last) or t or {}
  rawset(at, last, t)
  return t
end
H.static = function(class, path)
  local t = place(path)
  local index, newindex = members(class, path, t)
  return setmetatable(t, { __index = index, __newindex = newindex })
end

-- 3. Small structs of floats are tables with their field names.
H.value = function(name, ...)
  local fields = { ... }
  local n = select("#", ...)
  local function each(pattern, separator)
    local parts = {}
    for i = 1, n do parts[i] = pattern:gsub("%$", fields[i]) end
    return table.concat(parts, separator)
  end
  local make = [[
    local V, set, type, tostring = {}, setmetatable, type, tostring
    V.New = function(ARGS) return set({ NEW }, V) end
    V.__eq = function(a, b) return EQ end
    V.__tostring = function(a) return "(" .. TEXT .. ")" end
  ]]
  if name:find("^Vector") then make = make .. [[
    V.__add = function(a, b) return set({ ADD }, V) end
    V.__sub = function(a, b) return set({ SUB }, V) end
    V.__unm = function(a) return set({ UNM }, V) end
    V.__mul = function(a, b) if type(a) == "number" then a, b = b, a end return set({ MUL }, V) end
    V.__div = function(a, b) return set({ DIV }, V) end
  ]] end
  local parts = {
    ARGS = each("$", ", "), NEW = each("$ = $ or 0", ", "):gsub("a or 0", "a or 1"), EQ = each("a.$ == b.$", " and "), TEXT = each("tostring(a.$)", " .. ', ' .. "),
    ADD = each("$ = a.$ + b.$", ", "), SUB = each("$ = a.$ - b.$", ", "), UNM = each("$ = -a.$", ", "), MUL = each("$ = a.$ * b", ", "), DIV = each("$ = a.$ / b", ", "),
  }
  local V = loadstring(make:gsub("%u%u%u?%u?", parts) .. "return V", "=" .. name)()
  V.__index, V.__metatable = V, false
  rawset(place(name), "New", V.New)
  return V
end

-- 4. Calls from the host. All of them run protected, with this handler.
report = wrap[VOID](report)
local function reportOnce(l, e)                  -- a listener that fails in each frame costs one line, whatever its text counts
  local place = e:match("^[^\n]-:%d+:") or e
  l.reported = l.reported or {}
  if not l.reported[place] then l.reported[place] = true report(e) end
end
H.handler = function(e)
  if type(e) ~= "string" then local ok, s = pcall(tostring, e) e = (ok and s) or "(error value without text)" end
  if e:find("\nstack traceback:", 1, true) then return e end
  return traceback(e, 2)
end
local function packed(...) return select("#", ...), { ... } end
H.pack = function(f, t, n) return packed(f(unpack(t, 1, n))) end
H.get = function(t, k) return t[k] end
H.set = function(t, k, v) t[k] = v end
H.pairs = function(t)
  local keys, values = {}, {}
  local n = 0
  for k, v in pairs(t) do n = n + 1 keys[n], values[n] = k, v end
  return keys, values
end

-- 5. Modules come from the host's reader. The default paths would let a stray file of the working folder or of the system stand in
-- for a missing script; a debugger may add a path of its own.
package.path, package.cpath = "", ""
readmodule = wrap[ONE](readmodule)
local modules = 0                               -- how many were found, those that do not compile included
table.insert(package.loaders, 2, function(name)
  modules = modules + 1
  local chunk = readmodule(name)
  if type(chunk) == "string" then modules = modules - 1 end
  return chunk
end)
H.require = function(name, opener, now)
  if not opener then return require(name) end
  if not now then package.preload[name] = opener return end
  local module = opener(name)
  package.loaded[name] = module or package.loaded[name] or true
end

-- Finds a function that scripts may have. Where the look-up of a missing name is an error, as with strict globals, the name is missing.
-- Where the look-up loads the name's module, an error in that module is a fault to report.
local finding = {}
H.find = function(t, k)
  local before = modules
  local ok, v = pcall(H.get, t, k)
  if ok then return v end
  if modules ~= before then reportOnce(finding, tostring(v)) end
  return nil, v
end

-- 6. Beats and tasks. Times are fields, because reading a field costs nothing.
local UPDATE, LATE, FIXED = 1, 2, 3             -- the values of LuaBeat
Time = { time = 0, deltaTime = 0, fixedTime = 0, fixedDeltaTime = 0, frameCount = 0 }
local function beat()                           -- listeners may add and remove while they are called
  local list = {}
  local calling = 0
  local B = {}
  function B:Add(f, o) list[#list + 1] = { f = f, o = o } end
  function B:Remove(f, o)
    for i = 1, #list do
      local l = list[i]
      if l.f == f and l.o == o then
        l.f = nil
        if calling == 0 then table.remove(list, i) end
        return
      end
    end
  end
  function B:run(a)
    calling = calling + 1
    for i = 1, #list do
      local l = list[i]
      if l.f then
        local ok, e
        if l.o ~= nil then ok, e = xpcall(l.f, H.handler, l.o, a) else ok, e = xpcall(l.f, H.handler, a) end
        if not ok then reportOnce(l, e) end
      end
    end
    calling = calling - 1
    if calling > 0 then return end
    local kept = 0
    for i = 1, #list do
      local l = list[i]
      if l.f then kept = kept + 1 list[kept] = l end
    end
    for i = #list, kept + 1, -1 do list[i] = nil end
  end
  return B
end
UpdateBeat, LateUpdateBeat, FixedUpdateBeat = beat(), beat(), beat()
local beats = { UpdateBeat, LateUpdateBeat, FixedUpdateBeat }

local tasks = setmetatable({}, { __mode = "k" })  -- true while a task may go on, false once it was stopped
local waiting = {}                              -- in the order in which the tasks began to wait
local function go(co, ...)
  local ok, e = coroutine.resume(co, ...)
  if not ok then report(traceback(co, (type(e) == "string" and e) or H.handler(e))) end
end
function StartTask(f, ...)
  local co = coroutine.create(f)
  tasks[co] = true
  go(co, ...)
  return co
end
function StopTask(co) if tasks[co] then tasks[co] = false end end
local function wait(kind, ready)
  local co = coroutine.running()
  if co and tasks[co] == false then return coroutine.yield() end    -- a task that has stopped itself ends here
  if not co or not tasks[co] then error("only a task can wait (StartTask)", 3) end
  waiting[#waiting + 1] = { co = co, kind = kind, ready = ready }
  return coroutine.yield()
end
Wait = {
  Seconds = function(s) local till = Time.time + s return wait(UPDATE, function() return Time.time >= till end) end,
  Frame = function() return wait(UPDATE) end,
  EndOfFrame = function() return wait(LATE) end,
  FixedStep = function() return wait(FIXED) end,
  For = function(o) return wait(UPDATE, (type(o) == "function" and o) or function() return IsNull(o) or o.Done end) end,
}
local function resume(kind)
  local now = waiting
  waiting = {}
  for i = 1, #now do
    local w = now[i]
    if not tasks[w.co] then                     -- a stopped task is dropped
    elseif w.kind ~= kind then waiting[#waiting + 1] = w
    else
      local ok, ready = true, true
      if w.ready then ok, ready = xpcall(w.ready, H.handler) end
      if not ok then report(ready)
      elseif ready then go(w.co)
      else waiting[#waiting + 1] = w end
    end
  end
end
H.beat = function(kind, time, delta)
  if kind == FIXED then Time.fixedTime, Time.fixedDeltaTime = time, delta
  elseif kind == UPDATE then Time.time, Time.deltaTime, Time.frameCount = time, delta, Time.frameCount + 1 end
  beats[kind]:run(delta)
  if #waiting > 0 then resume(kind) end
end

-- 7. 64-bit integers beyond 2^53: one interned object per value, so == and table keys agree. A value that fits into signed 64 bits is an
-- i64 whichever way it came, and a u64 is always larger.
local i64 = ffi.typeof("struct { int64_t v; }")
local u64 = ffi.typeof("struct { uint64_t v; }")
local I, U = ffi.typeof("int64_t"), ffi.typeof("uint64_t")
local N = ffi.cast("union { int64_t i; uint64_t u; } *", box)    -- 8 bytes of host memory
local cacheI, cacheU = setmetatable({}, { __mode = "v" }), setmetatable({}, { __mode = "v" })
local fstr, istype = ffi.string, ffi.istype
local function intern(cache, ct, v)
  N.i = v
  local key = fstr(N, 8)
  local o = cache[key]
  if not o then o = ct(v) cache[key] = o end
  return o
end
local function ofKind(v)                        -- a 64-bit value as int64_t, or as uint64_t when it is too large for that
  if istype(U, v) and v <= 9223372036854775807ULL then return I(v) end
  return v
end
local function norm(v)                          -- returns a plain number if that is exact, else the interned object
  v = ofKind(v)
  if istype(U, v) then return intern(cacheU, u64, v) end
  if v <= 9007199254740992LL and v >= -9007199254740992LL then return tonumber(v) end
  return intern(cacheI, i64, v)
end
local function whole(a)                         -- an operand as such a value; nil for a fraction and beyond 64 bits
  if type(a) ~= "number" then return ofKind(((istype(I, a) or istype(U, a)) and a) or a.v) end    -- scripts may write 5LL
  if a % 1 ~= 0 then return end
  if a >= -2^63 and a < 2^63 then return I(a) end
  if a >= 2^63 and a < 2^64 then return U(a) end
end
local function num(a) return (type(a) == "number" and a) or tonumber(whole(a)) end
local function less(x, y)
  if istype(U, x) ~= istype(U, y) then return istype(U, y) end
  return x < y
end
local function size(x) return (x < 0 and U(0) - U(x)) or U(x) end
-- Results are exact from -2^63 to 2^64 and wrap beyond. Both kinds count with the same bits, which are then read with a sign or without.
local function read(bits, isSigned) return (isSigned and I(bits)) or bits end
local function add(x, y) return read(U(x) + U(y), istype(I, x) and istype(I, y) and (x < 0 or y < 0)) end
local function sub(x, y) return read(U(x) - U(y), less(x, y)) end
local function mul(x, y) return read(U(x) * U(y), (x < 0) ~= (y < 0)) end
local function mod(x, y)                        -- with the sign of x, unlike that of plain numbers
  local rest = size(x) % size(y)
  return (x < 0 and -I(rest)) or rest
end
local function arith(exact, plain) return function(a, b)
  local x, y = whole(a), whole(b)
  if x and y then return norm(exact(x, y)) end
  return plain(num(a), num(b))
end end
local function inFull(...)                      -- tostring of the scripts: Lua writes only 14 digits, and ids have up to 16
  local v = ...
  if type(v) == "number" and v % 1 == 0 and (v >= 1e14 or v <= -1e14) and v <= 2^53 and v >= -2^53 then return ("%.0f"):format(v) end
  return tostring(...)
end
_G.tostring = inFull
local mt = {
  __add = arith(add, function(a, b) return a + b end), __sub = arith(sub, function(a, b) return a - b end),
  __mul = arith(mul, function(a, b) return a * b end), __mod = arith(mod, function(a, b) return a % b end),
  __div = function(a, b) return num(a) / num(b) end, __unm = function(a) return norm(sub(I(0), whole(a))) end,
  __eq = function(a, b)                         -- no plain number equals an object: they are different table keys
    if type(a) ~= "cdata" or type(b) ~= "cdata" then return false end
    local x, y = whole(a), whole(b)
    return istype(U, x) == istype(U, y) and x == y
  end,
  __lt = function(a, b) local x, y = whole(a), whole(b) if x and y then return less(x, y) end return num(a) < num(b) end,
  __le = function(a, b) local x, y = whole(a), whole(b) if x and y then return not less(y, x) end return num(a) <= num(b) end,
  __tostring = function(a) return (tostring(a.v):gsub("U?LL$", "")) end,
  __concat = function(a, b) return inFull(a) .. inFull(b) end,
}
ffi.metatype(i64, mt) ffi.metatype(u64, mt)
H.pushI = function() return intern(cacheI, i64, N.i) end         -- the host writes the value into the box, then calls
H.pushU = function() return norm(N.u) end
H.readI = function(o)                           -- puts the value into the box; returns 1 (signed), 2 (unsigned) or 0
  if istype(i64, o) then N.i = o.v return 1 end
  if istype(u64, o) then N.u = o.v return 2 end
  if istype(I, o) then N.i = o return 1 end
  if istype(U, o) then N.u = o return 2 end
  return 0
end
return H
