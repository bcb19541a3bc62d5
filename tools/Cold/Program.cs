// Writes how cold it is in Frostcap. To be run after each change of its ground: dotnet run --project tools/Cold -c Release
// With "add" behind it only new land is worked out.
using System.Globalization;
using System.Numerics;
using Grellix.Domain;
using Grellix.Engine;
using Grellix.Game;

GC.KeepAlive(typeof(GameDef));
Assets.Open(Assets.HomeFolder);
await Scenes.Add("scenes/Main");
foreach (var gate in Scenes.GetAll<GateProvider>()) gate.component.door.Object.Active = false;

var baker = new TemperatureMapBaker(Camp: new Vector3(405, 0, 46), Middle: new Vector2(522, 20), Size: new Vector2(374.4f, 332.8f)) { Density = 104 };
var temperatures = baker.Bake(World.Default.Ground, args.Contains("add") ? Assets.Load<TemperatureMap>(TemperatureMap.Address) : null);
var rows = temperatures.Chunk(baker.Density).Select(static row => string.Join(' ', row.Select(static degrees => degrees.ToString("0", CultureInfo.InvariantCulture))));
var file = Path.Combine(Assets.HomeFolder, "climates", "Frostcap.txt");
Directory.CreateDirectory(Path.GetDirectoryName(file)!);
File.WriteAllText(file, string.Create(CultureInfo.InvariantCulture, $"{baker.Middle.X} {baker.Middle.Y} {baker.Size.X} {baker.Size.Y} {baker.Density}\n") + string.Join('\n', rows) + '\n');
Console.WriteLine($"From {temperatures.Max():0} to {temperatures.Min():0} degrees");
