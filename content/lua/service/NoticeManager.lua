-- Red points: every NoticeItem of the open panels is shown while there is news under its id.
NoticeManager = {}
local items, news = {}, { notice = true }

function NoticeManager.Register(item)
  items[item] = item.id
  item.GameObject:SetActive(news[item.id] == true)
end

function NoticeManager.Remove(item) items[item] = nil end

function NoticeManager.Set(id, on)
  news[id] = on
  for item, own in pairs(items) do
    if own == id then item.GameObject:SetActive(on) end
  end
end
