/** What buyers can't report as sold cheaper elsewhere: specs, small classes and grades. */
export const exclusions = () => ({
  goods: new Set<number>([100_020]),
  smallClasses: new Set<number>([113]),
  grades: new Set<number>(),
})
