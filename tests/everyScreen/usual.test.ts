import { opensEveryScreen } from './open'

opensEveryScreen('the usual replies', response => response)
