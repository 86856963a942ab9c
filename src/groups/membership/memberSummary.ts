/** Returns "Maya is", "Maya & 6" or "6 people". The screens add " playing". */
export function memberSummary(memberCount: number, friendName?: string): string {
  if (friendName) return memberCount === 1 ? `${friendName} is` : `${friendName} & ${memberCount}`;
  return memberCount === 1 ? '1 person' : `${memberCount} people`;
}
