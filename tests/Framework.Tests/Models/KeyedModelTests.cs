/*
 * Checks models that are kept per key and follow the records of a saved dictionary, each joined
 * with the definition of the same key. Writing to the garden adds or removes records, and at the
 * commit SeedlingsModel builds and initializes the matching SeedlingModel instances. The small
 * types below the tests are the definition, the record, the model and the collection that this
 * needs. SeedlingModel also has static hooks with which a test makes one model fail or look up
 * another.
 */
namespace Grellix.Framework.Tests;

public class KeyedModelTests : IDisposable
{
    readonly TestApp<GreenhouseData> app = new(args => new GreenhouseData(args));
    readonly SeedlingsModel plants;

    public KeyedModelTests()
    {
        app.Provide(new LookupCollection<SeedlingDef>([new("rose"), new("oak"), new("fern"), new("thorn")], def => def.Key));
        // This record is written before the model is first asked for, so the collection also has
        // to pick up what already exists.
        app.Write(garden => garden.Plants.Create("rose"));
        plants = app.Get<SeedlingsModel>();
    }

    /// <summary>
    /// The hooks are static and test threads are reused, so a hook left set would reach into the
    /// next test on this thread.
    /// </summary>
    public void Dispose()
    {
        (SeedlingModel.Poison, SeedlingModel.IsThere) = (null, null);
        app.Dispose();
    }

    [Fact]
    public void Models_come_with_the_commit_of_their_records_and_readers_recompute_once()
    {
        var counts = new List<int>();
        var seen = new List<string>();
        _ = new Reaction(app.Lifetime, () => counts.Add(plants.All.Count));
        plants.ProcessEach(app.Lifetime, plant => seen.Add(plant.Def.Key));

        app.Write(garden =>
        {
            foreach (var key in new[] { "oak", "unknown", "fern", "thorn" }) garden.Plants.Create(key);
            // Inside the write the record exists but its model does not; models come only with the
            // commit.
            Assert.False(plants.TryGet("oak", out _));
        });

        // Four creations cause one recompute, from 1 to 4. The fourth record has no definition and
        // so gets no model.
        Assert.Equal([1, 4], counts);
        Assert.Equal(["rose", "oak", "fern", "thorn"], seen);
        Assert.Equal("Model of type SeedlingModel with key 'unknown' does not exist", Assert.Throws<InvalidOperationException>(() => plants.Get("unknown")).Message);

        var oak = plants.Get("oak");
        app.Write(garden => garden.Plants.Remove("oak"));
        app.Write(garden => garden.Plants.Create("oak"));
        // Removing a record doesn't discard its model: the same instance serves the key when the
        // record returns, so references to it stay valid.
        Assert.Same(oak, plants.Get("oak"));
    }

    [Fact]
    public void One_that_fails_is_left_out_and_the_others_are_finished()
    {
        SeedlingModel.Poison = "oak";
        // Called from Initialize. Fern asks for thorn, which is created after it, so the check at
        // the end holds only if the new models can be found before the first of them is
        // initialized.
        SeedlingModel.IsThere = key => plants.TryGet(key, out _);
        using var errors = new LogCapture();
        Assert.Throws<ArithmeticException>(() => app.Write(garden =>
        {
            foreach (var key in new[] { "oak", "fern", "thorn" }) garden.Plants.Create(key);
        }));
        // From here oak would succeed if it were tried again, so its absence below shows that a
        // failed key stays left out.
        SeedlingModel.Poison = null;
        app.Write(garden => garden.Plants.Create("unknown")); // another pass doesn't try it again

        Assert.Equal(["rose", "fern", "thorn"], plants.All.Select(plant => plant.Def.Key));
        Assert.False(plants.TryGet("oak", out _));
        Assert.Collection(errors.Messages, failed => Assert.Contains("'oak'", failed), undefined => Assert.Contains("'unknown'", undefined));
        Assert.True(plants.Get("fern").HasSeenThorn);
    }

    [Fact]
    public void Of_two_definitions_with_one_key_the_last_is_found()
    {
        using var errors = new LogCapture();
        var first = new SeedlingDef("rose");
        var second = new SeedlingDef("rose");
        // The definition with a null key still counts in Items, giving 3, and causes no message.
        // Only the duplicate is logged.
        var defs = new LookupCollection<SeedlingDef>([first, new SeedlingDef(null!), second], def => def.Key);

        Assert.Same(second, defs.Get("rose"));
        Assert.Equal(3, defs.Items.Count);
        Assert.Equal("Duplicate items for key 'rose'. One of the items will be ignored", Assert.Single(errors.Messages));
        Assert.Equal("No item with key 'x' of type 'SeedlingDef'", Assert.Throws<InvalidOperationException>(() => defs.Get("x")).Message);
    }
}

sealed class SeedlingDef(string key)
{
    public readonly string Key = key;
}

sealed class SeedlingData(UdArgs args) : UdObject(args);

sealed class GreenhouseData : UdObject
{
    public readonly UdDict<SeedlingData> Plants;

    public GreenhouseData(UdArgs args) : base(args) => Plants = new UdDict<SeedlingData>(Child("plants"), child => new SeedlingData(child));
}

sealed class SeedlingModel(Lifetime lifetime, SeedlingDef def, SeedlingData data) : Model<SeedlingDef, SeedlingData>(lifetime, def, data)
{
    /// <summary>
    /// Both hooks are per thread, so tests on other threads don't disturb each other. This works
    /// because a commit initializes its models on the thread that writes.
    /// </summary>
    [ThreadStatic] public static string? Poison;
    [ThreadStatic] public static Func<string, bool>? IsThere;

    public bool HasSeenThorn { get; private set; }

    public override void Initialize()
    {
        base.Initialize();
        if (Def.Key == Poison) throw new ArithmeticException();
        // Comes after the throw, so a poisoned model never gets here. Without a hook the
        // comparison turns null into false.
        HasSeenThorn = IsThere?.Invoke("thorn") == true;
    }
}

sealed class SeedlingsModel(Lifetime lifetime, Func<SeedlingDef, SeedlingData, SeedlingModel> factory, LookupCollection<SeedlingDef> defs, UdDict<SeedlingData> data)
    : KeyedSingleInstanceModel<SeedlingDef, SeedlingData, SeedlingModel>(lifetime, factory, defs, data)
{
    /// <summary>
    /// Makes the list of the base class readable for the tests; reactions that read it run again
    /// when models are added.
    /// </summary>
    public List<SeedlingModel> All => Values;
}
