import { knownRegions } from '../../core/parameters/systemLoaders';
import { t } from '../../core/texts/i18n';
import { type CodedRegion, matchRegion } from './matchRegion';

const UNKNOWN = ['unknownProvince', 'unknownCity', 'unknownDistrict'] as const;

/** The codes of province, city and district; an error says which of them is unknown. */
export async function findRegionCodes(names: string[]) {
  const regions = await knownRegions<CodedRegion>();
  const codes = matchRegion(
    regions,
    UNKNOWN.map((_text, index) => names[index]),
  );
  if (codes) return codes;
  const unknown = UNKNOWN.flatMap((text, index) =>
    matchRegion(regions, names.slice(0, index + 1))?.length === index + 1
      ? []
      : t(text, { name: names[index] }),
  );
  throw new Error(unknown.join('\n'));
}
