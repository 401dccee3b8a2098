SelectRolePanel = Panel { count = 0 }
local this = SelectRolePanel

function this.Awake(lb)
  lb:AddClick(this.enter, function() Net.Enter(this.characterId) end)
  lb:AddClick(this.create, this.OnNewRole)
  lb:AddClick(this.quick, function() LuaMessenger.Broadcast("uilayer.show.createrole", {}) end)
  lb:AddClick(this.back, Net.Back)
end

function this.OnNewRole()
  Net.HidePanels()
  Place.Go("create")
end

function this.Show(characters)
  this.count = #characters
  local first = characters[1]
  this.card:SetActive(first ~= nil)
  this.hint.GameObject:SetActive(first == nil)
  this.enter:SetActive(first ~= nil)
  this.create:SetActive(first == nil)
  this.quick:SetActive(first == nil)
  if not first then return end
  this.characterId = first.id
  this.roleName.text = first.name
  this.level.text = first.level .. " 级"
end
