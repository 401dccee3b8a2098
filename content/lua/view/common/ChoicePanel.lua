-- A few words and up to four answers: a talk, a menu, the card of a town. Opened by Place.Choose.
require "core/ButtonRow"

ChoicePanel = Panel()
local this = ChoicePanel
local buttons

local HEIGHT, ROW_HEIGHT, BUTTONS_A_ROW = 178, 70, 2

local function close() UI.Hide("common/ChoicePanel") end

function this.Awake(lb)
  lb:AddClick(this.close, close)
  buttons = ButtonRow.New(this, 4, close)
end

function this.Show(choice)
  this.title.text = choice.title or ""
  this.words.text = choice.text or ""
  buttons:Show(choice.buttons)
  local rows = math.ceil(#buttons.entries / BUTTONS_A_ROW)
  this.frame.Rect.SizeDelta = Vector2.New(this.frame.Rect.Size.x, HEIGHT + rows * ROW_HEIGHT)
end
