using System.Numerics;
using Grellix.Engine.Shapes;

if (args is [GraphicsCheck.Option]) return GraphicsCheck.Run();

var graphics = GraphicsCheck.Start();
using var main = Frame.TakeThread();
SceneObject New<T>(Vector3 at, Action<T> set, bool still = true) where T : Script, new()
{
    var one = new SceneObject(typeof(T).Name) { IsStill = still };
    one.Transform.Position = at;
    one.Add(set);
    return one;
}

var cam = New<Camera>(new(0, 92, -74 + 0), _ => { });
cam.Transform.Rotation = Quaternion.CreateFromYawPitchRoll(0, 49 * MathF.PI / 180, 0);
var sun = New<Sun>(default, _ => { });
sun.Transform.Rotation = Quaternion.CreateFromYawPitchRoll(50 * MathF.PI / 180, 55 * MathF.PI / 180, 0);
New<Haze>(default, _ => { });
New<Patch>(default, p => { p.size = new(600, 600); Color.TryParse("#8ed081", out p.color); });
New<Patch>(new(10, 0, 10), p => { p.size = new(30, 20); Color.TryParse("#7ec876", out p.color); });
New<Grellix.Engine.Shapes.Path>(default, p => { p.points = [new(16, 0, -18), new(5, 0, 8), new(-14, 0, 34)]; p.width = 12; Color.TryParse("#f0dcae", out p.color); });
New<Ball>(new(0, 7, 0), b => { b.radius = 5; Color.TryParse("#6c5ce7", out b.color); });
New<Box>(new(12, 3, 0), b => { b.size = new(6, 6, 6); b.round = 1; Color.TryParse("#ff9aa2", out b.color); });
New<Lathe>(new(-12, 0, 0), b => { b.points = [new(4, 0), new(4, 0), new(4, 6), new(4, 6), new(5, 6), new(5, 6), new(2.5f, 9), new(0, 14)]; Color.TryParse("#ff7b54", out b.color); });
New<Tube>(new(-4, 0, 15), b => { b.points = [new(0, 0, 0), new(0, 8, 0), new(8, 9, 0), new(12, 2, 0)]; Color.TryParse("#8f7bff", out b.color); }, false);
New<Shadow>(default, s => s.radius = 8);
using var window = new GameWindow("Grellix", new Vector2(720, 1280), graphics.Result);
var watch = System.Diagnostics.Stopwatch.StartNew();
for (var i = 0; i < 60; i++) window.Turn(1 / 60.0);
Console.WriteLine($"{watch.Elapsed.TotalMilliseconds / 60:0.0} ms, {window.DrawCallCount} calls, {window.TriangleCount} triangles");
window.SavePicture("/tmp/d/a.png");
return 0;
