import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { FormSwitchCell } from '../components/form/FormSwitchCell';
import { showError } from '../components/popup/showError';
import { tellUnreached } from '../core/market/tellUnreached';
import type { ParameterCode } from '../core/parameters/parameters';
import { saveParameter } from '../core/parameters/saveParameter';
import { stores } from '../core/stores';
import type { SettingScope } from './SettingScope';

interface Props {
  title: string;
  code: ParameterCode;
  /** For whom it is switched: the user on all his devices, if nothing else is said. */
  scope?: SettingScope;
  /** It can't be switched on where the shop's server lacks this. */
  needs?: 'sms';
  style?: StyleProp<ViewStyle>;
}

const GROUPS = { user: 'userParams', shop: 'systemParam', unit: 'businessParams' } as const;

/** A switch that holds as soon as it is saved, and goes back where that fails. */
export const FuncSettingSwitchItemView = observer(function FuncSettingSwitchItemView(props: Props) {
  const { title, code, scope = 'user', needs, style } = props;
  const [target, setTarget] = useState<boolean>();

  async function save(isOn: boolean) {
    if (isOn && needs && tellUnreached(needs)) return;
    setTarget(isOn);
    await saveParameter(code, isOn).catch(showError);
    setTarget(undefined);
  }

  return (
    <FormSwitchCell
      style={style}
      title={title}
      value={target ?? stores.commonStore[GROUPS[scope]][code] === '1'}
      readOnly={target !== undefined}
      onValueChange={save}
    />
  );
});
