Console.WriteLine("The game does not start yet.");
