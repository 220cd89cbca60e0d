import { knownRegions } from '../../core/parameters/systemLoaders';
import { type CodedRegion, matchRegion } from './matchRegion';

const LEVELS = ['省级', '市级', '区'];

/** The codes of province, city and district; an error says which of them is unknown. */
export async function findRegionCodes(names: string[]) {
  const regions = await knownRegions<CodedRegion>();
  const codes = matchRegion(
    regions,
    LEVELS.map((_level, index) => names[index]),
  );
  if (codes) return codes;
  const unknown = LEVELS.flatMap((level, index) =>
    matchRegion(regions, names.slice(0, index + 1))?.length === index + 1
      ? []
      : `未匹配到${level}:${names[index] ?? ''},或该地区不可用`,
  );
  throw new Error(unknown.join('\n'));
}
