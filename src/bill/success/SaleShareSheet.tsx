import { useRef } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { SlideModal } from '../../components/picker/SlideModal';
import { SharePanel } from '../../components/picture/SharePanel';
import type { MiniProgramCard } from '../../platform/ShareSvc';
import { PaperPicture } from '../../print/PaperPicture';

interface Props {
  /** The sale as it is printed. */
  paper: string;
  /** Where its customer finds the same. */
  link?: { title: string; url: string };
  miniProgram: () => Promise<MiniProgramCard>;
}

const WIDEST = 360;
const MARGIN = 24;

/** The paper of a sale, and the ways to its customer. */
function ShareSheet({ paper, link, miniProgram }: Props) {
  const picture = useRef<View>(null);
  const { width, height } = useWindowDimensions();
  return (
    <View style={styles.sheet} pointerEvents="box-none">
      <ScrollView style={{ maxHeight: height * 0.6, flexGrow: 0 }}>
        <View ref={picture} collapsable={false}>
          <PaperPicture svg={paper} width={Math.min(WIDEST, width - 2 * MARGIN)} />
        </View>
      </ScrollView>
      <SharePanel picture={picture} link={link} miniProgram={miniProgram} />
    </View>
  );
}

export const SaleShareSheet = {
  show: (props: Props) => SlideModal.show(<ShareSheet {...props} />, { slideModalType: 'bottom' }),
};

const styles = StyleSheet.create({ sheet: { width: '100%', alignItems: 'center', gap: 16 } });
