/** The form of a new supplier. */
export class SupplierModel {
  capability = 2;
  name = '';
  telephone = '';
}
