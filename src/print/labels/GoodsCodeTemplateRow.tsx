import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { SvgXml } from 'react-native-svg';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { CodeTemplate } from '../labelTemplates';
import { QRCodePopUp } from './QRCodePopUp';

interface Props {
  item: CodeTemplate;
  /** Absent where it can't be changed. */
  onEdit?: (template: CodeTemplate) => void;
  onStartUsing: (template: CodeTemplate) => void;
  /** Absent where labels can't do without one. */
  onStopUsing?: () => void;
  canStartUsing: boolean;
  isUsing: boolean;
}

const WIDTH = 150;

/** A template as a label printed by it. */
export function GoodsCodeTemplateRow(props: Props) {
  const { item, onEdit, onStartUsing, onStopUsing, canStartUsing, isUsing } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.card}>
      <View style={styles.paper}>
        <SvgXml xml={item.picture} width={WIDTH} height={(WIDTH * item.high) / item.width} />
      </View>
      <Text style={styles.name} numberOfLines={1}>
        {item.name}
      </Text>
      <View style={styles.buttons}>
        <TouchableOpacity accessibilityRole="button" onPress={() => QRCodePopUp.show(item)}>
          <Text style={styles.preview}>{t('preview')}</Text>
        </TouchableOpacity>
        {onEdit ? (
          <TouchableOpacity accessibilityRole="button" onPress={() => onEdit(item)}>
            <Text style={styles.preview}>{t('edit')}</Text>
          </TouchableOpacity>
        ) : null}
        {canStartUsing ? (
          <TouchableOpacity accessibilityRole="button" onPress={() => onStartUsing(item)}>
            <Text style={styles.use}>{t('startUsingTemplate')}</Text>
          </TouchableOpacity>
        ) : null}
        {isUsing && onStopUsing ? (
          <TouchableOpacity accessibilityRole="button" onPress={onStopUsing}>
            <Text style={styles.preview}>{t('stopUsing')}</Text>
          </TouchableOpacity>
        ) : null}
        {isUsing && !onStopUsing ? <Text style={styles.using}>{t('templateInUse')}</Text> : null}
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      width: '48%',
      maxWidth: 220,
      padding: 10,
      borderRadius: 8,
      alignItems: 'center',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    // Paper is white at night, too.
    paper: { padding: 4, backgroundColor: '#ffffff', borderWidth: 1, borderColor: '#e3e5e9' },
    name: { ...text.body, marginTop: 8 },
    buttons: {
      marginTop: 4,
      flexDirection: 'row',
      flexWrap: 'wrap',
      justifyContent: 'center',
      columnGap: 16,
    },
    preview: { ...text.body, lineHeight: 32 },
    use: { ...text.body, lineHeight: 32, color: colors.qk_primaryColor },
    using: { ...text.body, lineHeight: 32, color: colors.qk_greenColor },
  });
}
