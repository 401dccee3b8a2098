-- The panel over every place: its name, a line of advice, the way back, and the place's own buttons.
-- The panel is open when a place's Enter runs; SetHint and SetButtons change it from then on.
require "core/ButtonRow"

PlaceHud = Panel()
local this = PlaceHud
local buttons

function this.Awake(lb)
  lb:AddClick(this.back, Place.Back)
  buttons = ButtonRow.New(this, 5)
end

function this.Show(place)
  this.title.text = place.title or ""
  this.SetHint(place.hint)
  this.SetButtons(place.buttons)
end

-- Sets the line of advice; nil hides it.
function this.SetHint(text)
  this.hintPlate:SetActive(text ~= nil)
  this.hint.text = text or ""
end

function this.SetButtons(entries) buttons:Show(entries) end
