namespace Grellix.Game;

/// <summary>Brings the experience of the catches to the partner promotion, and logs in at its service when the place begins.</summary>
public sealed class DazuvudOruzerSystem(World world, DazuvudOruzersModel partners, MailsModel mails, HeroesModel heroes, ITimeService time) : GameSystem
{
    /// <summary>A catch has its own transaction. What it brings here is gathered, and saved in one.</summary>
    const float SecondsBetweenSaves = 1;

    const float SecondsBetweenLogins = 60;

    readonly EventStream<HeroSpawnedEventData> spawns = world.Events<HeroSpawnedEventData>();
    readonly EventStream<ExpAddedEvent> gains = world.Events<ExpAddedEvent>();
    BigDouble gathered;
    float sinceSave, sinceLogin = SecondsBetweenLogins;
    int dayOfLogin;

    public override void Update(float dt)
    {
        (sinceSave, sinceLogin) = (sinceSave + dt, sinceLogin + dt);
        if (partners.Current is not { } partner) return;

        foreach (var spawn in spawns)
            if (partner.HasSeenFirstPopup && heroes.LocationPlayerOrNone?.Key == spawn.key) Login(partner);
        foreach (var gain in gains) gathered += gain.exp;
        if (gathered == BigDouble.Zero || sinceSave < SecondsBetweenSaves) return;

        if (IsLoginDue(partner)) Login(partner);
        if (partner.HasSeenFirstPopup) partner.IncreaseProgressionByXp(gathered);
        (gathered, sinceSave) = (BigDouble.Zero, 0);
    }

    public override void Dispose() => gathered = BigDouble.Zero;

    /// <summary>Before the first look it isn't known whether there is anything to see. Later a new day may bring a new month.</summary>
    bool IsLoginDue(DazuvudOruzerModel partner) => partner.HasSeenFirstPopup ? time.TotalDays(time.Now) != dayOfLogin : mails.IsOpen && sinceLogin >= SecondsBetweenLogins;

    void Login(DazuvudOruzerModel partner)
    {
        (sinceLogin, dayOfLogin) = (0, time.TotalDays(time.Now));
        partner.Login();
    }
}
