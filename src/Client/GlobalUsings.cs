global using System.Collections;
global using System.Numerics;
global using Engine;
global using ProtoCmd;
global using Scripting;
