/*
 * Shows one linked wholesaler by name with a button that ends the link after a confirmation. The
 * row itself removes nothing from the list: it tells its parent through onUnlinked, and the parent
 * decides what to reload or close.
 */
import { StyleSheet, Text, View } from 'react-native';
import { SecondaryButton } from '../../components/form/SecondaryButton';
import { Touchable } from '../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoConfirmAlert } from '../../duo/DuoConfirmAlert';
import type { UpstreamLink } from './UpstreamSvc';
import type { WrAssociateUpstreamStore } from './WrAssociateUpstreamStore';

interface Props {
  store: WrAssociateUpstreamStore;
  link: UpstreamLink;
  /**
   * Left out in the unbinding popup, where the name leads nowhere; the touch area is then disabled
   * and the button beside it still works.
   */
  onPress?: () => void;
  onUnlinked: () => void;
}

/** A linked wholesaler, with the button that ends the link. */
export function UpstreamLinkRow({ store, link, onPress, onUnlinked }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { chainOrgName, chainUniCode } = link;

  const unlink = () =>
    DuoConfirmAlert.alert('', t('Unbind tips'), async () => {
      // The store shows its own errors and then gives undefined instead of throwing, so the parent
      // hears of the link's end only after a true.
      if (await store.unbindHandler(chainUniCode)) onUnlinked();
    });

  return (
    <View style={styles.row}>
      <Touchable role="button" style={styles.link} disabled={!onPress} onPress={onPress}>
        <Text style={styles.name} numberOfLines={1}>
          {chainOrgName}
        </Text>
      </Touchable>
      <SecondaryButton isSmall text={t('endLink')} onPress={unlink} />
    </View>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    row: { minHeight: 54, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 16 },
    link: { flex: 1, minHeight: 54, justifyContent: 'center', marginRight: 12 },
    name: texts(theme).name,
  });
}
