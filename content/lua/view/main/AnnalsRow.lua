-- One entry of the annals.
AnnalsRow = Panel()
AnnalsRow.__index = AnnalsRow

function AnnalsRow.New() return setmetatable({}, AnnalsRow) end

function AnnalsRow:Show(entry)
  LuaUtil.SetImage(self.icon, "icon", entry.icon)
  self.date.text = entry.date
  self.words.text = entry.words
end
