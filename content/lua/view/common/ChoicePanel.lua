-- A few words and up to four answers: a talk, a menu, the card of a town. Opened by Place.Choose.
require "core/ButtonRow"

ChoicePanel = Panel()
local this = ChoicePanel
local buttons

local HEIGHT, ROW_HEIGHT, HALF_COLUMN = 178, 70, 113

local function close() UI.Hide("common/ChoicePanel") end

function this.Awake(lb)
  lb:AddClick(this.close, close)
  buttons = ButtonRow.New(this, 4, close)
end

function this.Show(choice)
  this.title.text = choice.title or ""
  this.words.text = choice.text or ""
  buttons:Show(choice.buttons)
  -- two in a row, an odd last one in the middle
  local count = math.min(#buttons.entries, #buttons)
  for i = 1, count do
    local side = i % 2 == 0 and 1 or i < count and -1 or 0
    buttons[i].Rect.AnchoredPosition = Vector2.New(side * HALF_COLUMN, -math.floor((i - 1) / 2) * ROW_HEIGHT)
  end
  local rows = math.ceil(count / 2)
  this.frame.Rect.SizeDelta = Vector2.New(this.frame.Rect.Size.x, HEIGHT + rows * ROW_HEIGHT)
end
