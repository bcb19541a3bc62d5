/*
 * Names the artefact keys that code refers to directly; KeysOf ties the plan and artefact keys to
 * their definition types.
 */
namespace Grellix.Domain;

public static partial class CoreConstants
{
    public static class Artefacts
    {
        public const string KETTLE = "Ruzuv_forge";
        [KeysOf(typeof(ArtefactPlanDef))] public const string DEFAULT_PLAN = "ArtefactForge";
        [KeysOf(typeof(ArtefactDef))] public const string COMMON_ARTEFACT = "Default";
        [KeysOf(typeof(ArtefactDef))] public const string GOLDEN_ARTEFACT = "Golden";
    }
}
