/**
 * Which of the seven match colours a group has: groups 1 to 6 have one each and 7 begins anew; 0 is
 * the whole match's own.
 */
export function getMatchColorNumber(groupNum: number): number {
  return groupNum === 0 ? 0 : ((groupNum - 1) % 6) + 1;
}
