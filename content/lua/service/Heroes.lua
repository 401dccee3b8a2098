-- The roster of the sample world. values: one for each of Heroes.VALUES, up to 100. skills: the first, then two on either branch.
Heroes = {}

Heroes.VALUES = { "武力", "统率", "智谋", "速度", "防御", "魅力" }

Heroes.all = {
  {
    name = "林泽", title = "雁回关守将", model = "lin_ze", weapon = "glaive", level = 12, progress = 0.7, values = { 92, 88, 64, 58, 80, 76 },
    skills = { "落雁斩", "横扫", "铁壁", "破阵", "固守" },
    story = "生于雁回关的戍卒之家，十六岁从军。黑石寨三次犯关，他三次守住城门，乡人便推他做了守将。\n\n每到秋天，他总要登上关楼，数一数南归的雁。",
  },
  {
    name = "苏晚", title = "神射手", model = "su_wan", weapon = "bow", level = 10, progress = 0.35, values = { 78, 56, 82, 95, 44, 88 },
    skills = { "箭雨", "连珠", "闪身", "穿云", "疾行" },
    story = "山中猎户的女儿，百步之外能射落柳叶。寨兵烧了她的村子，她便背着一张弓来到关下。\n\n她话不多，箭却从不落空。",
  },
  {
    name = "陈石", title = "枪兵队正", model = "b_qiangbing_role01", weapon = "lance", level = 8, progress = 0.5, values = { 70, 66, 38, 52, 86, 48 },
    skills = { "突刺", "冲锋", "列阵", "连环", "拒马" },
    story = "原是关内的石匠，修了半辈子城墙，后来索性留下来守它。\n\n他带的枪兵站成一排，比城墙还难推倒。",
  },
  {
    name = "何青", title = "弓兵队正", model = "b_gongbing_role01", weapon = "bow", level = 7, progress = 0.85, values = { 60, 62, 70, 80, 40, 58 },
    skills = { "齐射", "火箭", "掩护", "远射", "警戒" },
    story = "望楼上眼力最好的哨兵，十里外扬起的尘土，他能说出是几匹马。\n\n如今跟着苏晚学箭，进步很快。",
  },
  {
    name = "顾岩", title = "黑石寨主", model = "gu_yan", weapon = "hammer", level = 15, progress = 0.2, values = { 98, 72, 34, 36, 90, 42 },
    skills = { "裂地", "重锤", "石肤", "崩山", "怒吼" },
    story = "占着黑石山的寨主，一柄铁锤重八十斤。据说他也曾是边军，因欠饷而落草。\n\n若能将他收服，雁回关便再无后患。",
  },
}

-- Fetches models into the pool, so that a panel can show them without a gap.
function Heroes.FetchModels(paths)
  for _, path in ipairs(paths) do ModelManager.GetInst():LoadModel(path, -1, GameObjectUtil.DisposeGameObject) end
end

-- Fetches a hero and the weapons. hero: one of these, or a row of HeroConfig.
function Heroes.Fetch(hero)
  Heroes.FetchModels { "role/" .. hero.model, "weapon2/" .. hero.weapon .. "_l", "weapon2/" .. hero.weapon .. "_r" }
end
