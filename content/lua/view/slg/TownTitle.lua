-- The name plate over a town of the world map. Plates come from a pool: Show sets all that differs between towns.
TownTitle = Panel()
TownTitle.__index = TownTitle

function TownTitle.New() return setmetatable({}, TownTitle) end

function TownTitle:Show(town, onClick)
  self.town, self.onClick = town, onClick
  self.label.Text = town.name
  LuaUtil.SetSpriteRenderer(self.plate, "slg/city", "plate_" .. town.side)
end

function TownTitle:SetSize(scale)
  local centre = Vector3.New(0, self.town.height + 0.3 * scale, 0)
  self.plate.Transform.LocalPosition = centre
  self.plate.Transform.LocalScale = Vector3.New(scale, scale, 1)
  local box = self.gameObject:GetComponent(BoxCollider)
  box.Center, box.Size = centre, Vector3.New(2 * scale, 0.6 * scale, 0.1)
end

function TownTitle:OnGameObjectClick() self.onClick(self.town) end
