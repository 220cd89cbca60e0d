import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CheckRow } from '../CheckRow';
import { ChoiceRows } from '../ChoiceRows';
import { SettingPage } from '../SettingPage';
import { saveSetting } from '../saveSetting';
import { StaticCodePayConfigStore } from './StaticCodePayConfigStore';

const MINUTES = [10, 20, 30];

/** Chooses who hears of payments with the shop's printed code, and who may look them up. */
export const StaticCodePayConfigScreen = observer(function StaticCodePayConfigScreen({
  navigation,
  route,
}: ScreenProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new StaticCodePayConfigStore());
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.hasChanges });

  async function save() {
    if (await saveSetting(store.submit)) navigation.goBack();
  }

  return (
    <SettingPage title={t('staticCodePayNotice')} source={store} onSave={save} onBack={leave}>
      {() => (
        <>
          <FormSwitchCell
            title={t('tellOfCodePayments')}
            value={store.notifyFlag}
            onValueChange={store.setNotifyFlag}
          />
          <FormSwitchCell
            style={styles.block}
            title={t('payment_code_transaction_time_query')}
            value={store.payFlowQry}
            onValueChange={store.setPayFlowQry}
          />
          <Text style={styles.note}>{t('staticCodePayQueryPermissionDesc')}</Text>
          {store.payFlowQry ? (
            <ChoiceRows
              title={t('queriedTime')}
              value={store.payFlowQryPreMinutes}
              options={MINUTES.map((minutes) => ({
                key: minutes,
                title: t('_分钟内', { hint: minutes }),
              }))}
              onChange={store.setMinutes}
            />
          ) : null}
          <View style={styles.block}>
            <CheckRow
              title={t('whoSeesPayFlow')}
              note={t('selectAll')}
              isChecked={store.isSelectedAll}
              onPress={() => store.toggle()}
            />
          </View>
          {store.shopSections.map((shop) => {
            const { shopId, shopName } = shop.header;
            const isOpen = store.openShop.has(shopId);
            return (
              <View key={shopId}>
                <View style={styles.shop}>
                  <Touchable
                    style={styles.opener}
                    hitSlop={10}
                    accessibilityRole="button"
                    aria-expanded={isOpen}
                    accessibilityLabel={`${shopName} ${t(isOpen ? 'fold' : 'unfold')}`}
                    onPress={() => store.toggleShopOpen(shopId)}
                  >
                    <IconFont
                      name="ic_arrow_10"
                      size={10}
                      color={colors.qk_tertiaryInfoColor}
                      style={{ transform: [{ rotate: isOpen ? '90deg' : '0deg' }] }}
                    />
                  </Touchable>
                  <View style={styles.page}>
                    <CheckRow
                      style={styles.afterArrow}
                      title={shopName}
                      note={t('peopleChosen', {
                        chosen: shop.data.filter(({ id }) => store.selectedStaffs.has(String(id)))
                          .length,
                        all: shop.data.length,
                      })}
                      isChecked={store.isShopSelected(shop)}
                      onPress={() => store.toggle(shopId)}
                    />
                  </View>
                </View>
                {isOpen
                  ? shop.data.map(({ id, userName }) => (
                      <CheckRow
                        isInner
                        key={id}
                        title={userName}
                        isChecked={store.selectedStaffs.has(String(id))}
                        onPress={() => store.toggle(shopId, id)}
                      />
                    ))
                  : null}
              </View>
            );
          })}
        </>
      )}
    </SettingPage>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    block: { marginTop: 10 },
    note: { ...text.note, paddingHorizontal: 16, paddingVertical: 10 },
    shop: {
      flexDirection: 'row',
      alignItems: 'center',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    opener: { width: 45, alignItems: 'center', paddingVertical: 16 },
    page: { flex: 1 },
    afterArrow: { paddingLeft: 0 },
  });
}
