-- The buttons b1, b2, … of a panel, whose texts and actions come from a list of { text, function, color = "red" | "jade" | "stone" }.
-- The panel's template binds them as "b1", … and each is a part "button".
ButtonRow = {}
ButtonRow.__index = ButtonRow

-- before: a function that runs ahead of every action
function ButtonRow.New(panel, count, before)
  local row = setmetatable({ entries = {} }, ButtonRow)
  for i = 1, count do
    row[i] = Bound(panel, "b" .. i)
    panel.lb:AddClick(row[i], function()
      local action = row.entries[i][2]
      if before then before() end
      if action then action() end
    end)
  end
  return row
end

-- Without a colour the first button is red and the others are jade.
function ButtonRow:Show(entries)
  self.entries = entries or {}
  for i, button in ipairs(self) do
    local entry = self.entries[i]
    button:SetActive(entry ~= nil)
    if entry then
      button.Transform:Find("Label").GameObject:GetComponent("Text").text = entry[1]
      LuaUtil.SetImage(button:GetComponent("Image"), "tongyong", "btn_" .. (entry.color or (i == 1 and "red" or "jade")))
    end
  end
end
