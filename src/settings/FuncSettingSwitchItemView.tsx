import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { FormSwitchCell } from '../components/form/FormSwitchCell';
import { showError } from '../components/popup/showError';
import { saveParameter } from '../core/saveParameter';
import { stores } from '../core/stores';
import type { UserParamKeys } from '../core/UserParamKeys';

interface Props {
  title: string;
  code: keyof typeof UserParamKeys;
  style?: StyleProp<ViewStyle>;
}

/** A switch that the user keeps for himself on all his devices. */
export const FuncSettingSwitchItemView = observer(function FuncSettingSwitchItemView(props: Props) {
  const { title, code, style } = props;
  const [target, setTarget] = useState<boolean>();

  async function save(isOn: boolean) {
    setTarget(isOn);
    await saveParameter(code, isOn).catch(showError);
    setTarget(undefined);
  }

  return (
    <FormSwitchCell
      style={style}
      title={title}
      value={target ?? stores.commonStore.userParams[code] === '1'}
      readOnly={target !== undefined}
      onValueChange={save}
    />
  );
});
