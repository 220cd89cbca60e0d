import { useEffect, useState } from 'react';
import { isChineseLocale } from '../../core/texts/i18n';
import { loadAreas } from './AreaPicker';
import { latinNames, type Region } from './resolveArea';

/** A chosen place to be read: province, city and district, in Latin letters for whoever reads no Chinese. */
export function useAreaNames(names: readonly string[]): readonly string[] {
  const [regions, setRegions] = useState<Region[]>();
  useEffect(() => {
    if (isChineseLocale()) return;
    // The Chinese names say it too.
    loadAreas({})
      .then(setRegions)
      .catch(() => undefined);
  }, []);
  return regions ? latinNames(regions, names) : names;
}
