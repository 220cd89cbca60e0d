import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { LabelledSwitch } from '../../components/form/LabelledSwitch';
import { Touchable } from '../../components/form/Touchable';
import { PopupHost } from '../../components/popup/PopupHost';
import { Toast } from '../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CheckRow } from '../CheckRow';
import { SettingPage } from '../SettingPage';
import { saveSetting } from '../saveSetting';
import { DuoSamplePoster } from './DuoSamplePoster';
import { SellerReportStore } from './SellerReportStore';

/** Chooses by position who reads in the evening what he sold. */
export const SellerDailyReportSettingScreen = observer(function SellerDailyReportSettingScreen({
  navigation,
  route,
}: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new SellerReportStore());
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.hasChanges });

  async function save() {
    if (store.isOn && !store.roleIds.length) {
      Toast.show(t('choosePositions'));
      return;
    }
    if (await saveSetting(store.save)) navigation.goBack();
  }

  return (
    <SettingPage title={t('sellerDailyReport')} source={store} onSave={save} onBack={leave}>
      {() => (
        <>
          <View style={styles.wrapper}>
            <LabelledSwitch
              style={styles.block}
              value={store.isOn}
              accessibilityLabel={t('sendSellerReport')}
              onValueChange={store.setOn}
            >
              <Text style={styles.label}>{t('sendSellerReport')}</Text>
              <Touchable
                hitSlop={12}
                accessibilityRole="button"
                onPress={() => PopupHost.show(<DuoSamplePoster />)}
              >
                <Text style={styles.sample}>{t('sampleReport')}</Text>
              </Touchable>
            </LabelledSwitch>
          </View>
          <Text style={styles.tip}>{t('sellerReportTime')}</Text>
          {store.isOn ? (
            <>
              <CheckRow
                title={t('receivingPositions')}
                note={t('selectAll')}
                isChecked={store.isAllChosen}
                onPress={store.toggleAll}
              />
              {store.positions.map(({ id, name, flag }) => (
                <CheckRow
                  isInner
                  key={id}
                  title={name}
                  note={flag === 1 ? undefined : t('stopped')}
                  isChecked={store.roleIds.includes(id)}
                  onPress={() => store.toggle(id)}
                />
              ))}
            </>
          ) : null}
        </>
      )}
    </SettingPage>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    wrapper: {
      height: 50,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingHorizontal: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    block: { flexDirection: 'row', alignItems: 'center' },
    label: text.value,
    sample: { ...text.note, paddingLeft: 10, color: colors.qk_primaryColor },
    tip: { ...text.note, paddingHorizontal: 16, paddingVertical: 12 },
  });
}
