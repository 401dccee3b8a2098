/*
 * Runs the game window with the command-line options and returns its result as the exit code.
 */
using Engine;

return GameWindow.Run(GameOptions.Parse("雁回关", args) with { Icon = BuiltinFiles.ReadIcon() }, BuiltinFiles.Start);
