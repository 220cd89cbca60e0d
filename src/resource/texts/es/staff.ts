export default {
  chainShops: 'Tiendas de la cadena',
  ownShops: 'Tiendas propias',
  operator: 'Responsable',
  salesperson: 'Vendedores',
  chooseShop: 'Elija tiendas',
  remeberLastSel: 'Recordar la elección',
  saleSplitEvenly: 'La venta se reparte por igual entre los vendedores elegidos',
  lastTime: 'La última vez: %{names}',
  chooseAgain: 'Elegir de nuevo',
  confirmCount: 'Aceptar (%{count})',
};
