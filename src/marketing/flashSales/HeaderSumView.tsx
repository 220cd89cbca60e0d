import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { AppAlert } from '../../components/popup/AppAlert';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { SaleFigure } from './SecondKillApi';

/** What a flash sale has brought, three figures a row. */
export function HeaderSumView({ items }: { items: SaleFigure[] }) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.view}>
      <Touchable
        style={styles.header}
        accessibilityRole="button"
        onPress={() => AppAlert.alert(t('dataExportReturnCount'))}
      >
        <Text style={styles.title}>{t('secondkillData')}</Text>
        <IconFont name="ic_tips" size={11} color={colors.qk_tertiaryInfoColor} />
      </Touchable>
      <View style={styles.figures}>
        {items.map(({ title, value }) => (
          <View key={title} style={styles.figure}>
            <Text style={styles.value}>{value}</Text>
            <Text style={styles.name}>{title}</Text>
          </View>
        ))}
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    view: { marginBottom: 10, backgroundColor: theme.colors.qk_secondaryBackgroundColor },
    header: { height: 50, flexDirection: 'row', alignItems: 'center', gap: 6, paddingLeft: 20 },
    title: text.heading,
    figures: { flexDirection: 'row', flexWrap: 'wrap' },
    figure: {
      width: `${100 / 3}%`,
      height: 94,
      alignItems: 'center',
      justifyContent: 'center',
      gap: 6,
    },
    value: text.figure,
    name: text.note,
  });
}
