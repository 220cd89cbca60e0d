import { userAlert } from '../../components/popup/userAlert';
import { t } from '../../core/texts/i18n';
import { GoodsClassQuery } from '../../db/GoodsClassQuery';

/** A stopped class takes those below along. True when that is meant, or there are none. */
export async function askToStopClass(id: number | string) {
  const { length: num } = await GoodsClassQuery.getChildClassIDs(id).catch(() => []);
  if (!num) return true;
  return userAlert({ message: t('stopsClassesBelow', { num }) }).then(
    () => true,
    () => false,
  );
}
