-- The panel over the town: who I am, what I own, where I can go.
MainUI = Panel()
local this = MainUI

function this.Awake(lb)
  for _, name in ipairs { "heroes", "bag", "chat", "map", "setting" } do
    lb:AddClick(this[name], function() MessageBox.ShowLableTips("即将开放") end)
  end
  lb:AddClick(this.leave, this.OnLeave)
end

function this.Show()
  this.roleName.text = Player.name
  this.level.text = Player.level .. " 级"
  this.coins.text = Player.money(Player.COIN)
  this.food.text = Player.money(Player.FOOD)
  this.jade.text = Player.money(Player.JADE)
end

function this.OnLeave()
  MessageBox.ShowOKCancel("要离开雁回关吗？", Net.Back)
end
