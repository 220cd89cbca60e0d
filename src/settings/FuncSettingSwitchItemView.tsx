import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { FormSwitchCell } from '../components/form/FormSwitchCell';
import { AppAlert } from '../components/popup/AppAlert';
import { captureSession } from '../core/captureSession';
import { ParameterOwner } from '../core/parameters';
import { stores } from '../core/stores';
import type { UserParamKeys } from '../core/UserParamKeys';
import type { KZError } from '../net/KZError';
import { RequestSvc } from '../net/RequestSvc';

interface Props {
  title: string;
  code: keyof typeof UserParamKeys;
  style?: StyleProp<ViewStyle>;
}

/** A switch that the user keeps for himself on all his devices. */
export const FuncSettingSwitchItemView = observer(function FuncSettingSwitchItemView(props: Props) {
  const { title, code, style } = props;
  const { userParams, userId } = stores.commonStore;
  const [isSaving, setIsSaving] = useState(false);

  async function save(isOn: boolean) {
    const val = isOn ? '1' : '0';
    const isSameSession = captureSession();
    const apply = (value: string) => {
      if (isSameSession()) {
        runInAction(() => {
          stores.commonStore.userParams[code] = value;
        });
      }
    };
    const former = userParams[code] ?? '';
    setIsSaving(true);
    apply(val);
    try {
      await RequestSvc.saveSystemParam({
        jsonParam: {
          ownerKind: ParameterOwner.user,
          data: [{ code, val, domainKind: 'personal', ownerId: userId }],
        },
      });
    } catch (error) {
      apply(former);
      AppAlert.alert((error as KZError).message);
    } finally {
      setIsSaving(false);
    }
  }

  return (
    <FormSwitchCell
      style={style}
      title={title}
      value={userParams[code] === '1'}
      readOnly={isSaving}
      onValueChange={save}
    />
  );
});
