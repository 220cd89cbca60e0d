import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ChoiceRows } from '../ChoiceRows';
import { ParameterStore } from '../ParameterStore';
import { SettingPage } from '../SettingPage';
import { saveSetting } from '../saveSetting';

const CODE = 'merge_color_and_size';

/** Whether bills count the colours and sizes of a style one by one or together. */
export const SelectMatModeScreen = observer(function SelectMatModeScreen({
  navigation,
}: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new ParameterStore([CODE]));
  return (
    <SettingPage
      title={t('dressCodeMode')}
      source={store}
      bottom={
        <Touchable
          role="button"
          style={styles.bar}
          onPress={() => navigation.navigate('SelectMatExplainScreen')}
        >
          <Text style={styles.link}>{t('selDressModeInfo')}</Text>
        </Touchable>
      }
    >
      {() => (
        <ChoiceRows
          value={store.value(CODE)}
          disabled={store.isSaving}
          options={[
            { key: '0', title: t('linePerSku'), note: t('linePerSkuNote') },
            { key: '1', title: t('linePerStyle'), note: t('linePerStyleNote') },
          ]}
          onChange={(mode) => saveSetting(() => store.save({ [CODE]: mode }))}
        />
      )}
    </SettingPage>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    bar: {
      height: 49,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    link: texts(theme).link,
  });
}
