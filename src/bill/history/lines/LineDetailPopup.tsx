import { useContext } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { PopupContext } from '../../../components/popup/ModalContainer';
import { PopupHost } from '../../../components/popup/PopupHost';
import { ScreenScale } from '../../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import type { LineDetail } from './LineHistoryRow';

/** Everything about one line of a bill. */
export const LineDetailPopup = {
  show(groups: LineDetail[][]) {
    PopupHost.show(<Details groups={groups} />, { unique: true, maskClosable: true });
  },
};

function Details({ groups }: { groups: LineDetail[][] }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const width = ScreenScale.useGlobalModalWidth();
  return (
    <View style={[styles.card, { width }]}>
      <ScrollView style={styles.list}>
        {groups.map((group) => (
          <View key={group[0].key} style={styles.group}>
            {group.map(({ key, title, value }) => (
              <View key={key} style={styles.row}>
                <Text style={styles.title}>{title}</Text>
                <Text style={styles.value} selectable>
                  {value || '—'}
                </Text>
              </View>
            ))}
          </View>
        ))}
      </ScrollView>
      <Pressable role="button" style={styles.button} onPress={() => popup.close()}>
        <Text style={styles.confirm}>{t('confirm')}</Text>
      </Pressable>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const line = StyleSheet.hairlineWidth;
  return StyleSheet.create({
    card: {
      maxWidth: 420,
      borderRadius: 14,
      overflow: 'hidden',
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    list: { maxHeight: 480 },
    group: {
      gap: 10,
      paddingVertical: 14,
      marginHorizontal: 20,
      borderBottomWidth: line,
      borderBottomColor: colors.qk_popBorderColor,
    },
    row: { flexDirection: 'row', gap: 16 },
    title: text.label,
    value: { ...text.value, flex: 1, textAlign: 'right' },
    button: { height: 48, alignItems: 'center', justifyContent: 'center' },
    confirm: { ...text.name, fontWeight: '600', color: colors.qk_primaryColor },
  });
}
