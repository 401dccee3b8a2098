CampaignCtrl = Dialog { winType = 1, layerType = 1 }
function CampaignCtrl.OnCreate(cities) Campaign.Show(cities) end
