import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { ParameterStore } from '../ParameterStore';
import { SettingPage } from '../SettingPage';
import { saveSetting } from '../saveSetting';
import { isShared, SHARE_PARAMS_MAP } from './shareParams';

const CODES = SHARE_PARAMS_MAP.flatMap(({ items }) => items.map(({ code }) => code));

export const ShareParamsScreen = observer(function ShareParamsScreen() {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new ParameterStore(CODES));
  const value = (code: (typeof CODES)[number]) => store.value(code);

  async function share(item: (typeof SHARE_PARAMS_MAP)[number]['items'][number], isOn: boolean) {
    const name = t(item.title);
    const message = t(isOn ? 'confirmShare' : 'confirmKeepApart', { name });
    if (!(await asyncConfirmAlert({ message, showCancelBtn: true }))) return;
    await saveSetting(() =>
      store.save({ [item.code]: isOn ? item.enableSharedValue : item.apartValue }),
    );
  }

  return (
    <SettingPage title={t('sharedData')} source={store}>
      {() => (
        <>
          <Text style={styles.note}>{t('sharedDataNote')}</Text>
          {SHARE_PARAMS_MAP.map(({ title, items }) => (
            <View key={title}>
              <Text style={styles.note}>{t(title)}</Text>
              {items.map((item) => (
                <View key={item.code}>
                  <FormSwitchCell
                    title={t(item.title)}
                    value={isShared(item, value)}
                    readOnly={store.isSaving}
                    onValueChange={(isOn) => share(item, isOn)}
                  />
                  <SeparatorLine />
                </View>
              ))}
            </View>
          ))}
        </>
      )}
    </SettingPage>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    note: { ...texts(theme).note, paddingHorizontal: 16, paddingVertical: 8 },
  });
}
