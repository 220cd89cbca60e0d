import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/i18n';
import { DuoConfirmAlert } from '../../duo/DuoConfirmAlert';
import type { UpstreamLink } from './UpstreamSvc';
import type { WrAssociateUpstreamStore } from './WrAssociateUpstreamStore';

interface Props {
  store: WrAssociateUpstreamStore;
  link: UpstreamLink;
  onPress?: () => void;
  onUnlinked: () => void;
}

/** A linked wholesaler, with the button that ends the link. */
export function UpstreamLinkRow({ store, link, onPress, onUnlinked }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { chainOrgName, chainUniCode } = link;

  const unlink = () =>
    DuoConfirmAlert.alert('', t('Unbind tips'), async () => {
      if (await store.unbindHandler(chainUniCode)) onUnlinked();
    });

  return (
    <View style={styles.row}>
      <Touchable role="button" style={styles.link} disabled={!onPress} onPress={onPress}>
        <Text style={styles.name} numberOfLines={1}>
          {chainOrgName}
        </Text>
      </Touchable>
      <Touchable role="button" hitSlop={8} style={styles.button} onPress={unlink}>
        <Text style={styles.buttonText}>{t('endLink')}</Text>
      </Touchable>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: { minHeight: 54, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 16 },
    link: { flex: 1, minHeight: 54, justifyContent: 'center' },
    name: text.name,
    button: {
      height: 30,
      justifyContent: 'center',
      marginLeft: 12,
      paddingHorizontal: 12,
      borderRadius: 15,
      borderWidth: 1,
      borderColor: colors.qk_secondaryButtonBorderColor,
    },
    buttonText: { ...text.note, color: colors.qk_secondaryInfoColor },
  });
}
