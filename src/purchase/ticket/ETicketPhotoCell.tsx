/*
 * Draws a list row for a photographed ticket: its cover picture, the supplier, a tag, the remark
 * if there is one, and the figures. It shares ticketCellStyles with the receipt row, so both kinds
 * line up in one list.
 */
import { Text, TouchableOpacity, View } from 'react-native';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import type { TicketRow } from './TicketApiSvc';
import { TicketFigures } from './TicketFigures';
import { supplierText } from './TicketSupplier';
import { ticketCellStyles } from './ticketCellStyles';

interface Props {
  item: TicketRow;
  onPress: () => void;
}

/** A photographed ticket in the list. */
export function ETicketPhotoCell({ item, onPress }: Props) {
  const styles = withPropsStyles(useTheme(), ticketCellStyles);
  // suppId is the number and vxCaption.suppId the text to show for it. Exactly 0 means that no
  // supplier is named, and the row is then titled like its tag; a missing suppId still goes
  // through supplierText.
  const { suppId, vxCaption, vxDocCaptions, rem } = item;
  // The picture is set not to react to touches, so that a tap on it counts as a tap on the row.
  return (
    <TouchableOpacity style={styles.row} accessibilityRole="button" onPress={onPress}>
      <KZImageView
        source={getUrlFromAllByHeight.getCoverFormDocVxCaption(vxDocCaptions?.docId)}
        userInteractionEnabled={false}
        style={styles.icon}
      />
      <View style={styles.content}>
        <View style={styles.line}>
          <Text style={styles.name} numberOfLines={2}>
            {suppId === 0 ? t('photoTicket') : supplierText(vxCaption?.suppId)}
          </Text>
          <Text style={styles.tag}>{t('photoTicket')}</Text>
        </View>
        {rem ? (
          <Text style={styles.note} numberOfLines={2}>
            {rem}
          </Text>
        ) : null}
        <TicketFigures item={item} />
      </View>
    </TouchableOpacity>
  );
}
