import { AppAlert } from '../components/popup/AppAlert';
import { t } from '../core/texts/i18n';
import { databaseOwner } from '../platform/databaseOwner';

/** Waits until the database files are this tab's; where another one has them, the user decides. */
export async function ownDatabase() {
  if (await databaseOwner.tryToOwn()) return;
  await new Promise<void>((resolve) => {
    AppAlert.alert(t('hint'), t('openInOtherTab'), [
      { text: t('useHere'), onPress: () => resolve() },
    ]);
  });
  await databaseOwner.takeOver();
}
