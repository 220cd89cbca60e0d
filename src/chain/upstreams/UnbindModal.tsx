/*
 * Shows the shop's wholesaler links in a popup of fixed size, where one of them can be ended. The
 * content makes its own store, apart from that of the screen behind it, so the two lists don't
 * share their rows. Once a link is gone the popup closes, and only then is the caller told through
 * refreshHandle, so that it can load its own list again. Closing by the cross reports nothing, as
 * nothing has changed.
 */
import { observer } from 'mobx-react-lite';
import { useContext, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { PagedList } from '../../components/list/PagedList';
import { PopupContext } from '../../components/popup/ModalContainer';
import { PopupHost } from '../../components/popup/PopupHost';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { UpstreamLinkRow } from './UpstreamLinkRow';
import { WrAssociateUpstreamStore } from './WrAssociateUpstreamStore';

interface Props {
  /** A link was ended. */
  refreshHandle: () => void;
}

/**
 * Kept as a component of its own because it needs hooks and the PopupContext, which are at hand
 * only inside the rendered popup and not in show().
 */
const Content = observer(function UnbindContent({ refreshHandle }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  // Lives as long as this content does: each opening starts with a fresh store and loads the links
  // anew.
  const [store] = useState(() => new WrAssociateUpstreamStore());
  return (
    <View style={styles.box}>
      <View style={styles.head}>
        <Text role="heading" style={styles.title}>
          {t('Unbind the upstream')}
        </Text>
        <Touchable
          role="button"
          aria-label={t('close')}
          hitSlop={12}
          style={styles.close}
          onPress={() => popup.close()}
        >
          <IconFont name="ic_close" size={18} color={colors.qk_tertiaryInfoColor} />
        </Touchable>
      </View>
      <View style={styles.list}>
        <PagedList
          store={store}
          renderItem={({ item }) => (
            <UpstreamLinkRow
              store={store}
              link={item}
              onUnlinked={() => popup.close().then(refreshHandle)}
            />
          )}
        />
      </View>
    </View>
  );
});

/** Ends one of the shop's links to wholesalers. */
export const UnbindModal = {
  // With maskClosable off, the content relies on its own two ways out: the cross and an ended
  // link.
  show: (props: Props) => PopupHost.show(<Content {...props} />, { maskClosable: false }),
};

/**
 * The list takes what the head leaves of the fixed height, 364 - 50 = 314, and scrolls within it.
 * The cross is placed absolutely, so it doesn't push the title off centre.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    box: {
      width: 300,
      maxWidth: '100%',
      height: 364,
      borderRadius: 14,
      overflow: 'hidden',
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    head: { height: 50, alignItems: 'center', justifyContent: 'center' },
    title: texts(theme).heading,
    close: { position: 'absolute', right: 16 },
    list: { flex: 1 },
  });
}
