export { figure, restaurantOf } from './restaurants'
