import { StyleSheet } from 'react-native';
import { hasMakerPages } from '../../core/market/hasMakerPages';
import { t } from '../../core/texts/i18n';
import { openHelpDoc } from '../guide/openHelpDoc';
import { IconFont } from '../icons/IconFont';
import { AppAlert } from '../popup/AppAlert';
import { useTheme } from '../theme/ThemeKit';
import { Touchable } from './Touchable';

interface Props {
  message: string;
  docId?: string;
}

/** The tip mark beside a row's title; a press opens the help document or shows the explanation. */
export function HintMark({ message, docId }: Props) {
  const { colors } = useTheme();
  // No button role: the row around it may be a button, and browsers forbid one in another.
  return (
    <Touchable
      style={styles.mark}
      hitSlop={10}
      accessibilityLabel={t('hint')}
      onPress={() =>
        docId && hasMakerPages() ? openHelpDoc(docId) : AppAlert.alert(t('hint'), message)
      }
    >
      <IconFont name="ic_tips" size={15} color={colors.qk_tertiaryInfoColor} />
    </Touchable>
  );
}

const styles = StyleSheet.create({ mark: { marginLeft: 6 } });
