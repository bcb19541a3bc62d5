using System.Numerics;

namespace Grellix.Domain;

/// <summary>A teleport names the zone in which it ends, and nobody is offered the way back before he has taken a step.</summary>
sealed class TeleportsRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        foreach (var teleport in tables.Def.Teleports.Items)
        {
            var end = new Vector3(teleport.targetPosX, 0, teleport.targetPosZ);
            var zone = CoreConstants.LocationZones.At(end);
            if (teleport.locationZone != zone) tables.Report(teleport, "location_zone", $"{teleport.key}: It ends in the zone '{zone}'");
            foreach (var sign in tables.Def.Teleports.Items.Select(other => tables.Def.Constructions.Items.Find(building => building.key == other.construction)))
                if (sign is not null && Vector3.Distance(end, new Vector3(sign.posX, 0, sign.posZ)) < sign.radius)
                    tables.Report(teleport, "target_pos_x", $"{teleport.key}: It ends where the sign of {sign.key} is open");
        }
    }
}
