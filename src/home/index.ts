export { default as HomePage } from './pages/index/index_xinban.vue'
