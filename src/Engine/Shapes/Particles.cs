using System.Numerics;

namespace Grellix.Engine.Shapes;

/// <summary>Many small pictures that fly out of a place, fade and are gone. Everything can be changed while they fly.</summary>
public sealed class Particles : Renderer
{
    const float Gravity = 20;

    /// <summary>Begins as soon as the object is there.</summary>
    public bool plays = true;
    public bool loop;

    /// <summary>How long new ones come out.</summary>
    public float seconds = 1;

    /// <summary>How many each second.</summary>
    public float rate;

    /// <summary>How many at once at the beginning.</summary>
    public int burst;
    public int most = 200;

    /// <summary>From the least to the most: seconds of life, speed at the beginning, size.</summary>
    public Vector2 life = new(0.5f, 1), speed = new(4, 8), size = new(0.4f, 0.8f);

    /// <summary>Size and colour at the end of life, as a share of those at the beginning.</summary>
    public float endSize = 0.3f;
    public Color endColor = Color.Clear;

    /// <summary>They start within this distance.</summary>
    public float radius = 0.5f;

    /// <summary>Degrees around the object's upward axis. 180 is to all sides.</summary>
    public float spread = 40;

    /// <summary>1 is the weight of things that fall.</summary>
    public float gravity = 1;

    /// <summary>Multiplies their weight, as for larger creatures.</summary>
    public float gravityFactor = 1;

    /// <summary>Degrees per second.</summary>
    public float spin;

    /// <summary>The name of their picture. Without one they are soft dots.</summary>
    public string picture = "";

    Particle[] flying = [];
    int count;
    float due;
    Random? random;

    /// <summary>Seconds since it began.</summary>
    public float Time { get; private set; }

    public bool IsPlaying { get; private set; }

    /// <summary>How many are in the air.</summary>
    public int Count => count;

    public override Bounds Bounds
    {
        get
        {
            var bounds = Bounds.None.With(Transform.Position);
            for (var i = 0; i < count; i++) bounds = bounds.With(flying[i].Place);
            return new Bounds(bounds.Min - new Vector3(size.Y), bounds.Max + new Vector3(size.Y));
        }
    }

    protected internal override DrawPass Pass => DrawPass.Overlay;

    /// <summary>Begins anew, together with all others below its object.</summary>
    public void Play()
    {
        foreach (var one in Object.GetAllBelow<Particles>()) one.Begin();
    }

    /// <summary>No new ones come out. Those that fly end their way.</summary>
    public void Stop()
    {
        foreach (var one in Object.GetAllBelow<Particles>(inactive: true)) one.IsPlaying = false;
    }

    public void Emit(int number)
    {
        random ??= new Random(Number); // the same in each run, and no matter of the game's chance
        for (var i = 0; i < number && count < most; i++) Add();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (plays) Begin();
    }

    protected override void OnDisabled()
    {
        (IsPlaying, count) = (false, 0);
        base.OnDisabled();
    }

    protected override void OnFrame()
    {
        var dt = Clock.DeltaTime;
        for (var i = 0; i < count; i++)
        {
            ref var particle = ref flying[i];
            particle.Age += dt;
            if (particle.Age >= particle.Life)
            {
                particle = flying[--count];
                i--;
                continue;
            }

            particle.Speed.Y -= Gravity * gravity * gravityFactor * dt;
            particle.Place += particle.Speed * dt;
        }

        if (!IsPlaying) return;
        Time += dt;
        due += rate * dt;
        Emit((int)due);
        due -= (int)due;
        if (Time < seconds) return;
        if (loop) Begin();
        else IsPlaying = false;
    }

    protected internal override void Draw(DrawList list)
    {
        if (count == 0) return;

        var piece = picture.Length > 0 ? WorldPictures.Of(picture) : WorldPictures.Dot;
        var mesh = list.Overlay;
        for (var i = 0; i < count; i++)
        {
            ref readonly var particle = ref flying[i];
            var age = particle.Age / particle.Life;
            var half = particle.Size * (1 + (endSize - 1) * age) / 2;
            var (sin, cos) = MathF.SinCos(particle.Turn + spin * MathF.PI / 180 * particle.Age);
            var across = list.Right * cos + list.Up * sin;
            var up = list.Up * cos - list.Right * sin;
            piece.AddTo(mesh, particle.Place, across * half, up * half, (color * Color.Lerp(Color.White, endColor, age * age)).Packed);
        }
    }

    void Begin()
    {
        if (IsPlaying && Time == 0) return; // switched on and played in one go
        (Time, due, IsPlaying) = (0, 0, true);
        Emit(burst);
    }

    void Add()
    {
        if (count == flying.Length) Array.Resize(ref flying, Math.Max(16, count * 2));

        // A direction within the cone: even over its cap of the ball.
        var height = 1 - Share() * (1 - MathF.Cos(spread * MathF.PI / 180));
        var (sin, cos) = MathF.SinCos(Share() * MathF.Tau);
        var aside = MathF.Sqrt(MathF.Max(1 - height * height, 0));
        var way = Vector3.Transform(new Vector3(cos * aside, height, sin * aside), Transform.Rotation);
        var scale = Transform.Scale.X;
        flying[count++] = new Particle
        {
            Place = Transform.Position + way * radius * scale * Share(),
            Speed = way * Between(speed) * scale,
            Life = MathF.Max(Between(life), 1e-3f),
            Size = Between(size) * scale,
            Turn = spin != 0 ? Share() * MathF.Tau : 0,
        };
    }

    float Share() => random!.NextSingle();

    float Between(Vector2 range) => range.X + (range.Y - range.X) * Share();

    struct Particle
    {
        public Vector3 Place, Speed;
        public float Age, Life, Size, Turn;
    }
}
