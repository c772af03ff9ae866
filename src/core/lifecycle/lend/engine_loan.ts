/** Whether the wallet engines are lent out. Then no wallet is opened, made or deleted. */
export interface EngineLoan {
  isActive: boolean;
}
