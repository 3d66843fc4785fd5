export interface GuildOrigin {
  is_official?: boolean;
  is_university?: boolean;
  university_id?: number | string;
  source_type?: string;
  guild_type?: string;
}

/** Whether a guild is official or belongs to a university. The service marks this in several ways. */
export function usesOfficialPlayStyle(guild: GuildOrigin | null | undefined): boolean {
  if (!guild) return false;
  return (
    guild.is_official === true ||
    guild.is_university === true ||
    isUniversityId(guild.university_id) ||
    [guild.source_type, guild.guild_type].some((type) => type?.trim().toLowerCase() === 'university')
  );
}

function isUniversityId(id: unknown): boolean {
  if (typeof id === 'number') return Number.isFinite(id) && id > 0;
  if (typeof id !== 'string' || !id.trim()) return false;
  return Number.isNaN(Number(id)) || Number(id) > 0;
}
