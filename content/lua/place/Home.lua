-- The buildings and trees of the home town. This state outlasts the visits; place/HomePlace shows and changes it.
Home = {
  HALL = 1, CAMP = 2, FARM = 3, TOWER = 4, -- rows of BuildingDefinitionConfig
  TOP_LEVEL = 2,
  level = 1,
  count = 0,
  buildings = {}, -- by gid: { gid, kind, x, y }, with the base cell. A building's view calls SetTransform and AttackDone, if it has them
  trees = { -- by id
    [1] = { sprite = "blossom", x = 6, y = 16 },
    [2] = { sprite = "pine", x = 17, y = 7 },
    [3] = { sprite = "blossom", x = 16, y = 17 },
    [4] = { sprite = "pine", x = 4, y = 9 },
    [5] = { sprite = "pine", x = 19, y = 13 },
  },
}

local FIRST_GID = 101

function Home.Add(kind, x, y)
  local building = { gid = FIRST_GID + Home.count, kind = kind, x = x, y = y }
  Home.buildings[building.gid] = building
  Home.count = Home.count + 1
  return building
end

-- Returns a building's base cell, as "6,6".
function Home.at(gid) return Home.buildings[gid].x .. "," .. Home.buildings[gid].y end

Home.Add(Home.HALL, 9, 9)
Home.Add(Home.CAMP, 8, 14)
Home.Add(Home.FARM, 15, 14).ripe = true
Home.Add(Home.TOWER, 14, 8)
