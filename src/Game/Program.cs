using Engine;

return GameWindow.Run(GameOptions.Parse("雁回关", args), BuiltinFiles.Start);
