import { AppAlert } from '../../components/popup/AppAlert';
import { t } from '../../core/texts/i18n';
import { isDuoRailBusinessScopeCurrent } from '../../duo/DuoRailScope';
import { getMainStackState } from '../../navigation/getMainStackState';
import { navigationRef } from '../../navigation/navigationRef';
import { routeRegistry } from '../../navigation/routeRegistry';

/** While a bill is open, what leads far away from it is refused; then this says so and gives true. */
export function blockEditorContextChange(label: string): boolean {
  if (!isDuoRailBusinessScopeCurrent(navigationRef.current as never)) return true;
  const routes = getMainStackState()?.routes ?? [];
  if (!routes.some(({ name }) => routeRegistry[name]?.role === 'bill_editor')) return false;
  AppAlert.alert(t('keepBillDraft'), t('saveBillDraftFirst', { label }));
  return true;
}
