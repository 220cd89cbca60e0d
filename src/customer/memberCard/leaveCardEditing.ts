import { afterEditing } from '../../components/form/endEditing';
import { askToLeave } from '../../components/popup/askToLeave';
import type { VIPCardStore } from './VIPCardStore';

/** Shows the card as it is saved. What was changed goes only after a question. */
export function leaveCardEditing(store: VIPCardStore) {
  const askedWhile = () => store.hasChanges;
  afterEditing(async () => {
    const mayGo = !store.hasChanges || (await askToLeave({ askedWhile }));
    if (mayGo) store.leaveEditing();
  });
}
