/*
 * Ties the remark field to `rem` of the bill's store: the field shows that text, and each change
 * is written back inside a MobX action, so the store holds what was typed without a separate step
 * to save it.
 */
import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { RemarkView } from '../../components/form/RemarkView';
import { leaveCodesToBill } from '../../platform/codeFreeFields';
import type { CoreBillEditorStore } from '../editor/CoreBillEditorStore';

interface Props {
  store: Pick<CoreBillEditorStore, 'rem'>;
}

/** The remark of the bill that is being edited. */
export const BillRemark = observer(function BillRemark({ store }: Props) {
  return (
    <RemarkView
      value={store.rem}
      inputRef={leaveCodesToBill}
      onChangeText={(text) =>
        runInAction(() => {
          store.rem = text;
        })
      }
    />
  );
});
