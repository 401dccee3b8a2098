-- Questions that walks ask about the host's objects.
Host = {}

-- The number of active children of the object with that name; 0 when there is no such object.
function Host.active(name)
  local object, count = GameObject.Find(name), 0
  if not object then return 0 end
  for i = 0, object.Transform.ChildCount - 1 do
    if object.Transform:GetChild(i).GameObject.ActiveSelf then count = count + 1 end
  end
  return count
end
