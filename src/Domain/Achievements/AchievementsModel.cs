/*
 * Turns achievement definitions into boolean game properties and sends an event when one becomes
 * true. Initialize follows each definition for the lifetime of the model; the lookups by key serve
 * whoever shows the progress.
 */
namespace Grellix.Domain;

/// <summary>Each achievement is a game property that turns true when another one has reached its value, and is reported then.</summary>
public sealed class AchievementsModel(Lifetime lifetime, LookupCollection<AchievementDef> defs, GamePropertiesModel properties, IAnalytics analytics) : Model(lifetime)
{
    public override void Initialize()
    {
        base.Initialize();
        foreach (var def in defs.Items) Follow(def);
    }

    public int GetRequiredValue(string key) => Find(key).value;

    public string GetProperty(string key) => Find(key).property;

    void Follow(AchievementDef def)
    {
        var name = (BoolGamePropertyName)def.key;
        // Stays false while the counted property can't be read as a number. With a value of 10 it
        // is false at 9 and true from 10 on.
        properties.RegisterAutoSyncedProperty(Lifetime, name, () => properties.Data.TryGetInt(def.property, out var reached) && reached >= def.value);

        // The first result is skipped, so an achievement that already holds at the start isn't
        // reported again.
        Reaction.On(Lifetime, () => properties.Get(name), isDone =>
        {
            if (isDone) analytics.Send(new AchievementDoneAnalyticsEvent(def.key, def.step));
        }, skipFirst: true);
    }

    AchievementDef Find(string key) => defs.Items.Find(def => def.key == key) ?? throw new InvalidOperationException("Ach not exists");
}

public sealed class AchievementsModule : ScriptableModule
{
    public override void Setup(ModuleSetup module) => module.Provides<AchievementsModel>();

    public override Task Install(Resolver resolver) => resolver.Register<AchievementsModel>().ToAsync<AchievementsModel>();
}
