import { afterEditing } from '../../components/form/endEditing';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { t } from '../../core/texts/i18n';
import type { VIPCardStore } from './VIPCardStore';

/** Shows the card as it is saved. What was changed goes only after a question. */
export function leaveCardEditing(store: VIPCardStore) {
  const askedWhile = () => store.hasChanges;
  afterEditing(async () => {
    const message = t('backEvenNotSave');
    const mayGo =
      !store.hasChanges || (await asyncConfirmAlert({ message, showCancelBtn: true, askedWhile }));
    if (mayGo) store.leaveEditing();
  });
}
