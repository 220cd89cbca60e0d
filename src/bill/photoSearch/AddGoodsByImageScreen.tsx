import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { PopupHost } from '../../components/popup/PopupHost';
import { useLayout } from '../../components/theme/DuoMeasuredLayout';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { NavigationHeader } from '../../duo/NavigationHeader';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { AddGoodsByImageStore, type FoundGoods } from './AddGoodsByImageStore';
import { CameraView } from './CameraView';
import { PreviewHeader, PreviewSheet, PreviewView } from './PreviewSheet';
import { getDuoCameraLayout } from './photoLayout';

interface Params {
  onItemPress?: (item: FoundGoods, navigation: ScreenProps['navigation']) => void;
}

/** Finds goods by a photo: what was found stands beside the camera, or comes up over it. */
export function AddGoodsByImageScreen({ navigation, route }: ScreenProps<Params | undefined>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new AddGoodsByImageStore());
  const inlineWidth = getDuoCameraLayout(useLayout())?.inlineWidth ?? 0;
  const insets = useSafeAreaInsets();

  async function take(item: FoundGoods) {
    if (!inlineWidth) await PopupHost.hide();
    route.params?.onItemPress?.(item, navigation);
  }

  function show() {
    if (inlineWidth) return;
    PopupHost.show(<PreviewSheet store={store} onItemPress={take} />, {
      unique: true,
      animationIn: 'slideInUp',
      animationOut: 'slideOutDown',
      containerStyle: styles.overCamera,
    });
  }

  return (
    <View style={styles.page}>
      <View style={styles.camera}>
        <CameraView store={store} onParseSuccess={show} />
        <View style={styles.header}>
          <NavigationHeader
            navigation={navigation}
            navigationTitleItem={t('photoSelectionStyle')}
            backgroundColor="#0000007d"
            hideBottomLine
            themeStyle="light-content"
            statusBarStyle="light-content"
          />
        </View>
      </View>
      {inlineWidth ? (
        <View style={[styles.column, { width: inlineWidth, paddingTop: insets.top }]}>
          <PreviewHeader />
          <PreviewView style={styles.camera} store={store} onItemPress={take} />
        </View>
      ) : null}
    </View>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, flexDirection: 'row', backgroundColor: '#000' },
    camera: { flex: 1 },
    header: { position: 'absolute', top: 0, left: 0, right: 0 },
    overCamera: { justifyContent: 'flex-end' },
    column: { backgroundColor: colors.qk_secondaryBackgroundColor },
  });
}
