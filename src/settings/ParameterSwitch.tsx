import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { FormSwitchCell } from '../components/form/FormSwitchCell';
import { type Theme, useTheme, withPropsStyles } from '../components/theme/ThemeKit';
import { texts } from '../components/theme/texts';
import type { ParameterCode } from '../core/parameters/parameters';
import type { ParameterStore } from './ParameterStore';
import { saveSetting } from './saveSetting';

interface Props {
  store: ParameterStore;
  code: ParameterCode;
  title: string;
  note?: string;
}

/** A parameter that is on or off, and holds as soon as it is switched. */
export const ParameterSwitch = observer(function ParameterSwitch(props: Props) {
  const { store, code, title, note } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.box}>
      <FormSwitchCell
        title={title}
        value={store.isOn(code)}
        readOnly={store.isSaving}
        onValueChange={(isOn) => saveSetting(() => store.save({ [code]: isOn }))}
      />
      {note ? <Text style={styles.note}>{note}</Text> : null}
    </View>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    box: { marginBottom: 10 },
    note: { ...texts(theme).note, paddingHorizontal: 16, paddingVertical: 8 },
  });
}
