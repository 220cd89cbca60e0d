import { AppAlert } from '../../../components/popup/AppAlert';
import { Features } from '../../../core/rights/Features';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { t } from '../../../core/texts/i18n';
import { listed } from '../../../core/texts/punctuation';
import { deletedGoods } from '../../editor/deletedGoods';
import type { SaleEditorStore } from '../SaleEditorStore';
import { askForNewPrices } from './chooseCustomer';

/**
 * Says once what has changed since a sale was left: goods that cost something else, where the cashier has the
 * choice, and goods that are no more. Only who may change prices can keep those of then; what was suspended
 * was agreed. Tells whether there was anything to say.
 */
export async function tellPriceChanges(store: SaleEditorStore) {
  // It went out without an answer, and the customer may have paid it as it stands.
  if (store.sent) return false;
  const [outdated, deleted] = await Promise.all([store.prices.findOutdated(), deletedGoods(store)]);
  const changes = store.prices.changesOf(outdated);
  const gone = deleted.length ? [t('goodsDeletedSince', { names: listed(deleted) })] : [];
  const mayKeep =
    store.type === 'pending' || PermissionSvc.hasPermission(Features.sale.modifyPrice);
  if (!outdated.length || !mayKeep) {
    store.prices.renewLines(outdated);
    const news = changes.length ? [t('pricesAreNew'), ...changes] : [];
    if (news.length + gone.length) AppAlert.alert([...news, ...gone].join('\n'));
    return news.length + gone.length > 0;
  }
  const question = [t('pricesChangedSince'), ...changes, ...gone].join('\n');
  store.prices.renewLines((await askForNewPrices(question)) ? outdated : []);
  return true;
}
